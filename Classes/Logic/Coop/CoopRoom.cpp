#include "Classes/Logic/Coop/CoopRoom.h"

#include "Classes/Platform/base/Texts.h"

PerAccount<CoopRoom> coopRoom;

namespace {

enum : uint32_t {
    TextNoPlace = 34420,
    TextClosed = 124052,
    TextNotReady = 124054,
    TextNoPartner = 124055,
};

}  // namespace

uint32_t coopRefusal(MSG_RESP_MPVE_JOIN::Result result) {
    using Join = MSG_RESP_MPVE_JOIN;
    switch (result) {
        case Join::NoPlace: return TextNoPlace;
        case Join::InBattle: return Texts::InBattle;
        case Join::Gone: return Texts::RoomGone;
        case Join::NoTeam: return Texts::TeamNotReady;
        case Join::Full: return Texts::RoomFull;
        case Join::Joined:
        case Join::Closed: break;
    }
    return TextClosed;
}

uint32_t coopRefusal(MSG_RESP_MPVE_ROOM::Result result) {
    using Room = MSG_RESP_MPVE_ROOM;
    switch (result) {
        case Room::NoPlace: return TextNoPlace;
        case Room::InBattle: return Texts::InBattle;
        case Room::NoTeam: return Texts::TeamNotReady;
        case Room::Opened:
        case Room::WithoutPartner: break;
    }
    return TextClosed;
}

uint32_t coopRefusal(MSG_RESP_MPVE_READY::Result result) {
    using Member = MSG_RESP_MPVE_READY;
    switch (result) {
        case Member::Done: break;
        case Member::NoPartner:
        case Member::PartnerGone: return TextNoPartner;
        case Member::Gone: return Texts::RoomGone;
        case Member::NoPlace: return TextNoPlace;
        case Member::PartnerNotReady: return TextNotReady;
        case Member::NoTeam: return Texts::TeamNotReady;
    }
    return 0;
}
