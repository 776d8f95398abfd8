// Friends of the partner's network, who give each other races. Only his edition shows them.
#pragma once

#include <map>
#include <set>

#include "Classes/Logic/Friends/FacePictures.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/PartnerMessages.h"

struct RacingFriends {
    static constexpr size_t MostAsked = 30;               // a day
    static constexpr int MostAccepted = 5, MostHeld = 4;  // a day; one more is accepted with so many at most

    std::set<int64_t> asked;            // today
    std::map<int64_t, uint8_t> offers;  // races that friends have given, and that wait to be taken
    int accepted = 0;                   // today
    bool refusesGifts = false;

    // Null until the server has told; it is asked then.
    const MSG_RESP_VELMORAFRIENDINFO* GetVelmoraFriendInfo(int64_t userId) const;
    void DoRequestAcceptRacingNum(int64_t friendId, uint16_t value);
    void newDay();

    void Server_RespVelmoraFriendInfo(const MSG_RESP_VELMORAFRIENDINFO& m);
    // The friend's picture on the device, or "".
    static std::string faceOf(int64_t userId);
    // After somebody's name or picture has come.
    static void onChange(std::function<void(int64_t userId)> changed);

private:
    std::map<int64_t, MSG_RESP_VELMORAFRIENDINFO> m_friends;
};

extern PerAccount<RacingFriends> racingFriends;

// The partner's players come from his messenger or from his chat app.
enum class PartnerApp { None, Messenger, Chat };
PartnerApp partnerApp();
