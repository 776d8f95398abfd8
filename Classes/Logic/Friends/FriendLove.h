// Hearts that friends send each other, one a day. Whoever collects enough of them turns the Friendship Dial.
#pragma once

#include <functional>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/FriendLoveRecords.h"
#include "Classes/Net/NetCenter/FriendsMessages.h"

enum class DialNews { Prizes, Won, Refused, Hearts, NewDay };

class FriendLove {
public:
    const MSG_RESP_FRDLOVE_DIAL_INFO& dial() const { return m_dial; }
    const MSG_RESP_FRIEND_LOVE_TURN_DIAL& lastTurn() const { return m_turn; }

    // --- Limits, of "qz_data/FLove.xml"
    static int GetFLMaxNum();     // points that one can hold
    static int GetFLDayMaxNum();  // hearts to collect a day
    static int GetFLOne();        // points for a turn of the dial
    static int GetFLReGemCost();  // sparks for other rewards
    static int GetFLReGemNum();   // how often a day; 0: as often as one likes
    // Says what is missing.
    static bool CheckFLNeedNobility();

    // --- Hearts. What the player has done on this device today counts, whatever the server has heard of it.
    const FriendStatus* GetFriendStatus(int64_t userId) const;
    // FriendStatus::Sent and Received; -1 for somebody of whom nothing is known.
    int GetFrdSendLoveStatus(int64_t userId) const;
    int GetFrdReceiveLoveStatus(int64_t userId) const;
    int GetCanReceiveFrdLoveNum() const;
    void MyRequestFriendLoveOperate(int64_t userId, FriendLoveOperate operation);

    // --- The dial. False when points or room in the bag are missing.
    bool MyRequestFriendLoveTurnDial();
    void reroll();
    void askDial();
    void UpdateDialBuilding() const;

    void RefreshDailyData();
    // The dial's screen: after each answer about it, and when a day begins.
    static void onDial(std::function<void(DialNews)> changed);
    // After hearts were sent or collected.
    static void onOperate(std::function<void(const MSG_RESP_FRIEND_LOVE_OPERATE&)> done);

    void Server_RespFrdLoveDialInfo(const MSG_RESP_FRDLOVE_DIAL_INFO& message);
    void Server_RespFriendLoveTurnDial(const MSG_RESP_FRIEND_LOVE_TURN_DIAL& message);
    void Server_RespFriendLoveOperate(const MSG_RESP_FRIEND_LOVE_OPERATE& message);
    void Server_RespFriendStatus(const MSG_RESP_FRIENDSTATUS& m);

private:
    FriendStatus* find(int64_t userId);

    MSG_RESP_FRDLOVE_DIAL_INFO m_dial{};
    MSG_RESP_FRIEND_LOVE_TURN_DIAL m_turn{};
    std::vector<FriendStatus> m_friends;
};

extern PerAccount<FriendLove> playerFriendLove;
