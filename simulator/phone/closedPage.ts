/** What the phone shows once the app has ended. */
export const closedPage = `<!doctype html>
<html lang="en">
  <meta charset="utf-8" />
  <meta name="viewport" content="width=device-width" />
  <link rel="icon" href="data:," />
  <title>The app is closed</title>
  <style>
    body { margin: 38vh 16px 0; background: #f2f5f6; color: #15242c; font: 16px system-ui; text-align: center }
    h1 { margin: 0 0 24px; font-size: 22px; font-weight: 600 }
    a { display: inline-block; padding: 14px 32px; border-radius: 14px; background: #086b78; color: #fff; font-weight: 600; text-decoration: none }
  </style>
  <h1>The app is closed</h1>
  <a href="/">Open it again</a>
</html>`;
