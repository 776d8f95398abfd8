// Hearts, which friends send each other once a day. They give points, which pay for turns of the Friendship
// Dial.
#pragma once

#include <functional>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/FriendLoveRecords.h"
#include "Classes/Net/NetCenter/FriendsMessages.h"

// What has changed about the dial.
enum class DialNews {
    Prizes,   // the list of prizes has arrived
    Won,      // a turn was answered; `lastTurn()` has the prize
    Refused,  // a turn was refused
    Hearts,   // the player has collected hearts, and so has other points
    NewDay,
};

class FriendLove {
public:
    const MSG_RESP_FRDLOVE_DIAL_INFO& dial() const { return m_dial; }
    const MSG_RESP_FRIEND_LOVE_TURN_DIAL& lastTurn() const { return m_turn; }

    // --- Limits, of "qz_data/FLove.xml"
    static int GetFLMaxNum();     // points that a player can hold
    static int GetFLDayMaxNum();  // hearts to collect a day
    static int GetFLOne();        // points for a turn of the dial
    static int GetFLReGemCost();  // price in sparks of other prizes
    static int GetFLReGemNum();   // how often a day other prizes can be bought; 0: without a limit
    // Whether the player's rank is high enough. If not, a message says so.
    static bool CheckFLNeedNobility();

    // --- Hearts. What the player has done today is also saved on this device, and counts even if the server
    // doesn't know it
    const FriendStatus* GetFriendStatus(int64_t userId) const;  // as the server has sent it; null: unknown
    // Values of FriendStatus::Sent and FriendStatus::Received; -1 for unknown players.
    int GetFrdSendLoveStatus(int64_t userId) const;
    int GetFrdReceiveLoveStatus(int64_t userId) const;
    int GetCanReceiveFrdLoveNum() const;  // hearts that the player can still collect today
    // Sends or collects a heart. `userId` isn't used for `SendToAll`.
    void MyRequestFriendLoveOperate(int64_t userId, FriendLoveOperate operation);

    // --- The dial
    // Requests a turn. Returns false if that isn't possible, for instance since points or cells in the bag
    // are missing.
    bool MyRequestFriendLoveTurnDial();
    void reroll();   // buys other prizes
    void askDial();  // requests the prizes and points
    // Lets the dial in the town shine if the player has enough points for a turn.
    void UpdateDialBuilding() const;

    void RefreshDailyData();  // called when a day begins
    // Registers a function that is called with the news about the dial and its points.
    static void onDial(std::function<void(DialNews)> changed);
    // Registers a function that is called after hearts were sent or collected.
    static void onOperate(std::function<void(const MSG_RESP_FRIEND_LOVE_OPERATE&)> done);

    void Server_RespFrdLoveDialInfo(const MSG_RESP_FRDLOVE_DIAL_INFO& m);
    void Server_RespFriendLoveTurnDial(const MSG_RESP_FRIEND_LOVE_TURN_DIAL& m);
    void Server_RespFriendLoveOperate(const MSG_RESP_FRIEND_LOVE_OPERATE& m);
    void Server_RespFriendStatus(const MSG_RESP_FRIENDSTATUS& m);  // called by `Friends`

private:
    FriendStatus* find(int64_t userId);
    std::vector<int64_t> withoutHeart() const;

    MSG_RESP_FRDLOVE_DIAL_INFO m_dial{};
    MSG_RESP_FRIEND_LOVE_TURN_DIAL m_turn{};
    std::vector<FriendStatus> m_friends;  // friends, and players whose state was requested for the chat
};

extern PerAccount<FriendLove> playerFriendLove;
