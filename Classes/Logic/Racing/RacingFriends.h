// Friends in the partner's network, who give each other races. Only the partner's edition shows them.
#pragma once

#include <map>
#include <set>

#include "Classes/Logic/Friends/FacePictures.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/PartnerMessages.h"

struct RacingFriends {
    static constexpr size_t MostAsked = 30;  // the most friends in `asked`
    // The player can't accept a race if `accepted` is `MostAccepted`, or if he has more than `MostHeld` races
    // left.
    static constexpr int MostAccepted = 5, MostHeld = 4;

    std::set<int64_t> asked;            // friends whom the player has asked
    std::map<int64_t, uint8_t> offers;  // races from friends that he can still accept
    int accepted = 0;                   // how many races he has accepted
    bool refusesGifts = false;

    // Null if the friend is unknown. Then it requests his data from the server.
    const MSG_RESP_VELMORAFRIENDINFO* GetVelmoraFriendInfo(int64_t userId) const;
    void DoRequestAcceptRacingNum(int64_t friendId, uint16_t value);
    void newDay();

    void Server_RespVelmoraFriendInfo(const MSG_RESP_VELMORAFRIENDINFO& m);
    // The friend's picture on the device, or "".
    static std::string faceOf(int64_t userId);
    // Calls `changed` when the name or picture of a friend has arrived.
    static void onChange(std::function<void(int64_t userId)> changed);

private:
    std::map<int64_t, MSG_RESP_VELMORAFRIENDINFO> m_friends;
};

extern PerAccount<RacingFriends> racingFriends;

// The partner's app with which the player has logged in.
enum class PartnerApp { None, Messenger, Chat };
PartnerApp partnerApp();
