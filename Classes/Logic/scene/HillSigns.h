// The signs on the map of a town, by their ids among the map's nodes.
#pragma once

enum HillSign {
    AlarmPost = 2,
    TrailSign = 4,
    NoticeBoard = 12,
    MeetingStone = 13,
    FriendshipDial = 14,
    FairTent = 150,
};
