// Questions about what can't be undone. They are shown in the small window with OK and Cancel (`ExitFrame`).
#pragma once

enum GuildQuestion {
    AskLeaveGuild = 2,
    AskDismissGuild = 3,
    AskSendAwayMember = 4,
    AskHandOverGuild = 5,
    AskRaiseBuff = 6,
};
