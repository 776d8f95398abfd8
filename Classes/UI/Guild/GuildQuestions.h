// What is asked before something can't be taken back: kinds of the small question with OK and Cancel.
#pragma once

enum GuildQuestion {
    AskLeaveGuild = 2,
    AskDismissGuild = 3,
    AskSendAwayMember = 4,
    AskHandOverGuild = 5,
    AskRaiseBuff = 6,
};
