// What stands on the map of every home hill beside the houses, by its node there.
#pragma once

enum HillSign {
    AlarmPost = 2,
    TrailSign = 4,
    NoticeBoard = 12,
    MeetingStone = 13,
    FriendshipDial = 14,
    FairTent = 150,
};
