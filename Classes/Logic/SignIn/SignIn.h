// Seven days, and something for each on which the player looks in. Missed days can be had for sparks.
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

    int today() const { return m_cycle.today; }  // from 0; 7 and more: no day can be signed
    int signedDays() const { return m_cycle.signedDays; }
    int neededDays() const { return m_cycle.neededDays; }  // for the extra reward
    bool isSigned(int day) const { return day >= 0 && day < Days && m_cycle.isSigned[day]; }
    bool isExtraTaken() const { return m_cycle.extraTaken; }
    std::vector<Goods> rewardOf(int day) const;
    std::vector<Goods> extraReward() const;
    int price() const;  // of the next missed day
    int secondsLeft() const { return int(m_left); }
    int GetSignRewardNum() const;  // rewards that wait

    // What was open about the old cycle makes no sense any more; a new one is asked for once somebody looks.
    void _setNeedReqSign();
    void MyReqSignInfo();
    static bool isAsking();   // nothing can be done until the answer is there
    static bool isSigning();  // nor can another day be signed
    bool takeAutoOpen() { return std::exchange(m_opensItself, false); }

    void update(float seconds);
    void Server_RespSignInfo(const MSG_RESP_SIGN_INFO& message);
    void Server_RespSignInfoUpdate(const MSG_RESP_SIGN_INFO_UPDATE& message);

    static inline Signal<> changed;
    static inline Signal<> outdated;  // and a new cycle can be asked for

private:
    static std::vector<Goods> goodsOf(const SignItemInfo& reward);

    MSG_RESP_SIGN_INFO m_cycle{};
    float m_left = 0;
    bool m_isKnown = false, m_opensItself = false, m_needsRequest = true;
};

extern PerAccount<SignIn> signIn;

void RequestSignUp(int day, bool paid);
void RequestSignReward();
