// A cycle of seven days, with a reward for each day on which the player signs in. Missed days can be signed
// for sparks.
#pragma once

#include <utility>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/SignInMessages.h"
#include "Classes/Platform/base/Signal.h"

class SignIn {
public:
    static constexpr int Days = SignInDays;

    // Days count from 0. `today` is `Days` or more once the cycle is over: then only missed days can be
    // signed.
    int today() const { return m_cycle.today; }
    int signedDays() const { return m_cycle.signedDays; }
    int neededDays() const { return m_cycle.neededDays; }  // signed days that the extra reward needs
    bool isSigned(int day) const { return day >= 0 && day < Days && m_cycle.isSigned[day]; }
    bool isExtraTaken() const { return m_cycle.extraTaken; }
    bool canSignToday() const;                   // today isn't signed yet; signing it is free
    std::vector<Goods> rewardOf(int day) const;  // the items for signing this day
    std::vector<Goods> extraReward() const;
    int price() const;                               // in sparks, for the next missed day
    int secondsLeft() const { return int(m_left); }  // until a new day begins
    int GetSignRewardNum() const;  // how many rewards the player can collect now: today's, and the extra one

    // Called when a new day begins, so that the data are old. The question about a missed day closes, and a
    // screen requests the data again when it needs them.
    void _setNeedReqSign();
    void MyReqSignInfo();     // requests the data, unless they are up to date
    static bool isAsking();   // the cycle was requested, and no day can be signed meanwhile
    static bool isSigning();  // a day is being signed, and no other one can be meanwhile
    // Whether the check-in should open by itself. It is true once after a login, if today can be signed.
    bool takeAutoOpen() { return std::exchange(m_opensItself, false); }

    void update(float seconds);
    void Server_RespSignInfo(const MSG_RESP_SIGN_INFO& message);
    void Server_RespSignInfoUpdate(const MSG_RESP_SIGN_INFO_UPDATE& message);

    static inline Signal<> changed;   // the data, `isAsking` or `isSigning` has changed
    static inline Signal<> outdated;  // the data are old, and can be requested again

private:
    static std::vector<Goods> goodsOf(const SignItemInfo& reward);

    MSG_RESP_SIGN_INFO m_cycle{};
    float m_left = 0;            // seconds until a new day begins
    bool m_isKnown = false;      // whether the data have arrived since the login
    bool m_needsRequest = true;  // whether the data are missing or old
    bool m_opensItself = false;  // whether the check-in should open by itself
};

extern PerAccount<SignIn> signIn;

// `Free`: today; `Paid`: a missed day, for `price` sparks.
enum class SignUp : uint8_t { Free = 0, Paid = 1 };
void RequestSignUp(int day, SignUp kind);
void RequestSignReward();  // requests the extra reward
