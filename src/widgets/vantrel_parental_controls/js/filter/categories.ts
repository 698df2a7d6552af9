/*
 * Holds the fixed table of content kinds that the filter can block, sorted into groups for the
 * screen. Each entry ties a number to a name and a description, and the groups only gather entries
 * under a heading. The table is built once, when the module loads, through the small helper
 * category(), and nothing here changes it afterwards. All wording passes through text(), while the
 * numbers stand as they are.
 */
import { text } from "../../../../runtime/text/translate";

/**
 * One kind of content, the smallest unit the table knows. A number may cover several things at
 * once: 8 is both alcohol and tobacco, so the two cannot be told apart by it. Each number occurs
 * once in the whole table, across all groups, and a new entry has to keep to that, or one kind
 * would show up in two places.
 */
export interface Category {
  /** The router's number for it */
  categoryID: number;
  /**
   * Wording for people, not a key. It can be rephrased freely as long as the number beside it
   * stays: 3 remains the same kind of content under another name. A name with a slash is still a
   * single entry, as "Auctions" and "Shopping" have two entries but "News/Media" has one.
   */
  categoryName: string;
  /**
   * Tells a parent what falls under the name, which is often too short to judge by. By the table's
   * habit it is a phrase without a final period, mostly starting with "Sites".
   */
  description: string;
}

/**
 * A heading with its entries. The group has no number of its own, so anything that concerns a
 * whole group has to be expressed through the numbers of its members: for "Shopping/Auctions"
 * these are 58 and 59. Moving an entry to another group changes where it is shown and which others
 * it is gathered with, but not its number.
 */
export interface CategoryGroup {
  /**
   * The only thing besides its position that tells one group from another, so no two groups should
   * share a name. It also need not match its entries' names: "Advertisement" holds "Web
   * Advertisement", "Made For Google AdSense" and "Pay to Surf".
   */
  groupName: string;
  /**
   * Sums up the group as a whole and, unlike the descriptions of single entries, ends with a
   * period. It is written by hand and not put together from the entries, so it needs a look
   * whenever an entry is added, removed or moved to another group.
   */
  description: string;
  /**
   * The order is meant for the reader and does not follow the numbers: the first group begins 1,
   * 3, 6, 4, 5. A new entry therefore goes where it should appear, not where its number would
   * fall. The readonly type refuses push and sort at compile time. Code that needs another order
   * should sort a copy, since everyone who imports the table gets the same arrays.
   */
  categories: readonly Category[];
}

/**
 * Keeps the table below compact. It must stay above categories, which calls it while the module
 * loads: a const that is used before its line throws. It stores its arguments unchanged, so the
 * caller has to wrap both strings in text(). Name and description are both plain strings, so the
 * compiler does not notice if they are swapped. For example, category(65, text("Sports"), ...)
 * gives an object with categoryID 65, the name second and the longer phrase last.
 */
const category = (categoryID: number, categoryName: string, description: string): Category => ({
  categoryID,
  categoryName,
  description,
});

/** The kinds of content that can be blocked, in the order of the screen. */
export const categories: readonly CategoryGroup[] = [
  {
    groupName: text("Adult Topics"),
    description: text(
      "Sexual, harmful or illicit content, including pornography, substance use, violence and strong topics.",
    ),
    categories: [
      category(
        1,
        text("Vulgar Content/Sexual Services"),
        text("Sites with crude sexual content, or that offer sexual products and services"),
      ),
      category(3, text("Pornography"), text("Sites that show sexually explicit pictures, videos or stories")),
      category(
        6,
        text("Nudity"),
        text("Sites that show nude or partly nude people without being pornographic"),
      ),
      category(
        4,
        text("Sex Education"),
        text("Sites that explain sexuality, reproduction and contraception"),
      ),
      category(5, text("Intimate Apparel/Swimsuit"), text("Sites that show or sell underwear and swimwear")),
      category(
        10,
        text("Tasteless"),
        text("Sites with shocking or offensive content, such as gore or cruelty"),
      ),
      category(
        8,
        text("Alcohol/Tobacco"),
        text("Sites that promote or sell alcohol, tobacco or vaping products"),
      ),
      category(26, text("Marijuana"), text("Sites about growing, buying or using marijuana")),
      category(
        25,
        text("Illegal Drugs"),
        text("Sites that promote or sell illegal drugs, or the abuse of medicines"),
      ),
      category(9, text("Illegal/Questionable"), text("Sites that promote or teach crime, fraud or cheating")),
      category(11, text("Gambling"), text("Sites that offer betting, lotteries or casino games")),
      category(
        14,
        text("Violence/Hate/Racism"),
        text("Sites that promote violence or hatred against people or groups"),
      ),
      category(15, text("Weapons"), text("Sites that sell or describe guns, knives and other weapons")),
      category(16, text("Abortion"), text("Sites that inform or argue about abortion")),
      category(47, text("Personals/Dating"), text("Sites that help people find dates or partners")),
    ],
  },
  {
    groupName: text("Advertisement"),
    description: text("Sites created to make money from advertising or pay to surf."),
    categories: [
      category(
        88,
        text("Web Advertisement"),
        text("Sites that deliver banners, pop-ups and other advertisements"),
      ),
      category(
        86,
        text("Made For Google AdSense"),
        text(
          "Sites that use scraped or copied content to pollute search engines with redundant and generally unwanted results",
        ),
      ),
      category(
        72,
        text("Pay to Surf"),
        text("Sites that pay people to view pages or click on advertisements"),
      ),
    ],
  },
  {
    groupName: text("Network Bandwidth & Downloads"),
    description: text(
      "Sites that offer downloads or audio/video streaming services, or other high-demand applications.",
    ),
    categories: [
      category(
        23,
        text("Internet Radio and TV"),
        text("Sites that broadcast radio or television programs over the internet"),
      ),
      category(
        69,
        text("Streaming Media/MP3"),
        text("Sites that stream music and videos or offer them for download"),
      ),
      category(
        70,
        text("Ringtones/Mobile Phone Downloads"),
        text("Sites that offer ringtones, games and other downloads for phones"),
      ),
      category(71, text("Software Downloads"), text("Sites that offer free or paid software for download")),
      category(
        57,
        text("Peer-to-Peer"),
        text("Sites that help people exchange files directly between their devices"),
      ),
      category(
        39,
        text("Proxy Avoidance & Anonymizers"),
        text("Sites that help people bypass web filters or browse anonymously"),
      ),
      category(56, text("Sharing Services"), text("Sites that store and share files, photos and videos")),
      category(
        89,
        text("Web Hosting"),
        text("Sites that host other people's websites or register domain names"),
      ),
      category(
        17,
        text("Dynamic DNS"),
        text("Sites that give a fixed name to a computer whose address changes"),
      ),
      category(
        41,
        text("Internet Infrastructure"),
        text(
          "Content servers, image servers, or sites used to gather, process, and present data and data analysis, including web analytics tools and network monitors",
        ),
      ),
    ],
  },
  {
    groupName: text("Politics/Religion/Military"),
    description: text("Activism, government, guns/hunting, military, politics, religion."),
    categories: [
      category(
        34,
        text("Government/Legal"),
        text("Sites of governments and courts, and sites about the law"),
      ),
      category(30, text("Activist Groups"), text("Sites that campaign for social or political causes")),
      category(36, text("Politics"), text("Sites about political parties, candidates and elections")),
      category(54, text("Religion"), text("Sites about religions, their beliefs and places of worship")),
      category(22, text("Cult/Occult"), text("Sites about cults, witchcraft and the supernatural")),
      category(35, text("Military"), text("Sites about the armed forces and their equipment")),
      category(63, text("Gun Clubs/Hunting"), text("Sites about hunting, shooting sports and their clubs")),
    ],
  },
  {
    groupName: text("Social/Chat/Search"),
    description: text("Social networking and online communications."),
    categories: [
      category(
        50,
        text("Social Networking"),
        text("Sites where people keep profiles and share posts with each other"),
      ),
      category(51, text("Chat/Instant Messaging"), text("Sites that offer chat rooms or instant messages")),
      category(
        24,
        text("Internet Voice Calls"),
        text("Sites that offer voice or video calls over the internet"),
      ),
      category(40, text("Search Engines/Portals"), text("Sites that search the web or list other sites")),
      category(
        48,
        text("Translators/Cached Pages"),
        text(
          "Online page translators or cached web pages (used by search engines), which can be used to circumvent proxy servers and web filtering systems",
        ),
      ),
      category(43, text("Photo Searches"), text("Sites that search for or collect pictures")),
      category(52, text("E-mail Websites"), text("Sites where people read and write e-mail")),
      category(
        42,
        text("Blogs/Web Communications"),
        text("Sites that host blogs, comments and other personal publishing"),
      ),
      category(
        55,
        text("Personal Sites"),
        text("Sites that individuals keep about themselves and their interests"),
      ),
      category(53, text("Newsgroups/Forums"), text("Sites that host discussion boards and newsgroups")),
    ],
  },
  {
    groupName: text("Shopping/Auctions"),
    description: text(
      "Sites that sell goods or serve as venues for selling or buying goods through bidding.",
    ),
    categories: [
      category(58, text("Shopping"), text("Sites that sell goods and services")),
      category(59, text("Auctions"), text("Sites where people buy and sell by bidding")),
    ],
  },
  {
    groupName: text("News/Business/Tech"),
    description: text("Current events, weather; business, economy, technology."),
    categories: [
      category(46, text("News/Media"), text("Sites that report news, current events and the weather")),
      category(
        38,
        text("Technology/Electronics"),
        text("Sites about computers, electronics and the internet"),
      ),
      category(
        44,
        text("Tabloids/Gossip Magazines"),
        text("Sites about celebrity gossip and sensational stories"),
      ),
      category(21, text("Business/Economy"), text("Sites about companies, industries and the economy")),
      category(31, text("Financial Services"), text("Sites that offer banking, insurance or loans")),
      category(32, text("Brokerages/Trading"), text("Sites for trading stocks and other investments")),
      category(60, text("Real Estate"), text("Sites about buying, selling or renting property")),
      category(45, text("Job Search/Careers"), text("Sites that list jobs or give career advice")),
    ],
  },
  {
    groupName: text("Leisure/Entertainment"),
    description: text(
      "Games, health and fitness, hobbies, humor, motor vehicles, popular culture, recreation.",
    ),
    categories: [
      category(
        18,
        text("Recreation / Hobbies"),
        text("Sites about pastimes such as crafts, gardening and collecting"),
      ),
      category(65, text("Sports"), text("Sites about sports, teams and results")),
      category(20, text("Entertainment"), text("Sites about movies, music, television and books")),
      category(33, text("Games"), text("Sites that offer or discuss video, board and card games")),
      category(37, text("Health"), text("Sites about health, fitness and medicine")),
      category(66, text("Travel"), text("Sites for planning and booking trips")),
      category(67, text("Vehicles"), text("Sites about cars, motorcycles, boats and aircraft")),
      category(68, text("Humor"), text("Sites with jokes, comics and satire")),
      category(
        61,
        text("Society/Lifestyle"),
        text("Sites about everyday life, such as family, fashion and the home"),
      ),
      category(64, text("Restaurants/Food"), text("Sites about restaurants, cooking and recipes")),
    ],
  },
  {
    groupName: text("Culture/Education"),
    description: text(
      "Art, celebrity news, children's entertainment, cultural institutions, the occult, schools.",
    ),
    categories: [
      category(19, text("Arts"), text("Sites about painting, sculpture, theater and other arts")),
      category(27, text("Education"), text("Sites of schools and universities, and sites for learning")),
      category(
        29,
        text("Cultural Institutions"),
        text("Sites of museums, libraries and other cultural institutions"),
      ),
      category(87, text("For Kids"), text("Sites made for children")),
      category(
        49,
        text("Reference Material"),
        text("Sites with dictionaries, encyclopedias, maps and other references"),
      ),
    ],
  },
];
