// Friends in the partner's network, who give each other further races on the Contest Green. Only the
// partner's edition shows them.
#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/PartnerMessages.h"

struct RacingFriends {
    static constexpr size_t MostAsked = 30;  // the most friends in `asked`
    // The player can't accept an offer once `accepted` is `MostAccepted`, or while he has more than
    // `MostHeld` races left.
    static constexpr int MostAccepted = 5, MostHeld = 4;

    std::set<int64_t> asked;            // friends whom the player has asked for races
    std::map<int64_t, uint8_t> offers;  // number of offered races, by the friend's id
    int accepted = 0;                   // how many offers the player has accepted today
    bool refusesGifts = false;          // whether he refuses races from friends

    // Null if the friend is unknown. Then it requests his data from the server.
    const MSG_RESP_VELMORAFRIENDINFO* GetVelmoraFriendInfo(int64_t userId) const;
    // Accepts a friend's offer. The caller has to check the limits above. `value`:
    // `MSG_RESP_VELMORAFRIENDINFO::value` of this friend.
    void DoRequestAcceptRacingNum(int64_t friendId, uint16_t value);
    // Called at midnight if the mail box is open: deletes the offers, and sets `accepted` to 0. Without
    // offers, it changes nothing.
    void newDay();

    // Stores a friend's data, and downloads his picture if the device doesn't have it.
    void Server_RespVelmoraFriendInfo(const MSG_RESP_VELMORAFRIENDINFO& m);
    // The file with the friend's picture; empty: it isn't on the device.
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
