// A cycle of seven days, with a reward for each day on which the player signs in. Missed days can be signed
// for sparks.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/SignInMessages.h"
#include "Classes/Platform/base/Signal.h"

class SignIn {
public:
    static constexpr int Days = SignInDays;

    int today() const { return m_cycle.today; }  // from 0; from 7 on only missed days can be signed
    int signedDays() const { return m_cycle.signedDays; }
    int neededDays() const { return m_cycle.neededDays; }  // signed days that the extra reward needs
    bool isSigned(int day) const { return day >= 0 && day < Days && m_cycle.isSigned[day]; }
    bool isExtraTaken() const { return m_cycle.extraTaken; }
    std::vector<Goods> rewardOf(int day) const;
    std::vector<Goods> extraReward() const;
    int price() const;  // in sparks, for the next missed day
    int secondsLeft() const { return int(m_left); }
    int GetSignRewardNum() const;  // rewards that wait

    // Called when a new day begins, so that the data are old. The question about a missed day closes, and a
    // screen requests the data again when it needs them.
    void _setNeedReqSign();
    void MyReqSignInfo();
    static bool isAsking();   // the cycle was requested, and no day can be signed meanwhile
    static bool isSigning();  // a day is being signed, and no other one can be meanwhile
    bool takeAutoOpen() { return std::exchange(m_opensItself, false); }

    void update(float seconds);
    void Server_RespSignInfo(const MSG_RESP_SIGN_INFO& message);
    void Server_RespSignInfoUpdate(const MSG_RESP_SIGN_INFO_UPDATE& message);

    static inline Signal<> changed;
    static inline Signal<> outdated;  // the data are old, and can be requested again

private:
    static std::vector<Goods> goodsOf(const SignItemInfo& reward);

    MSG_RESP_SIGN_INFO m_cycle{};
    float m_left = 0;
    bool m_isKnown = false, m_opensItself = false, m_needsRequest = true;
};

extern PerAccount<SignIn> signIn;

void RequestSignUp(int day, bool paid);
void RequestSignReward();
