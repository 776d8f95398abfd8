#include "Classes/Logic/SignIn/SignIn.h"

#include <algorithm>

#include "Classes/Data/MissedDays.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Say.h"

PerAccount<SignIn> signIn{PlayerHub::Clear::SignIn};

namespace {
enum : uint32_t { TextSigned = 1837, TextSignedLate = 1838, TextExtra = 1839 };

MSG_REQUEST_SIGN signRequest(uint16_t id) {
    auto m = request<MSG_REQUEST_SIGN>(id);
    m.userId = ownId();
    return m;
}

// Waits for the data of the cycle. If the answer is lost, they can be requested again after a while.
RequestLock& listLock() {
    static RequestLock lock([] { SignIn::changed(); });
    return lock;
}

// Waits while a day is being signed. The server sends the changes after its answer.
RequestLock& signLock() {
    static RequestLock lock([] { SignIn::changed(); });
    return lock;
}

void RespSignUp(const MSG_RESP_SIGN_UP& m) {
    if (m.result != MSG_RESP_SIGN_UP::Done) return signLock().release();
    say(m.late ? TextSignedLate : TextSigned);
    NC::Notify(NC::SignedUp);
}

void RespSignReward(const MSG_RESP_SIGN_REWARD& m) {
    if (m.result == MSG_RESP_SIGN_REWARD::Done) say(TextExtra);
}

}  // namespace

void RequestSignUp(int day, SignUp kind) {
    auto m = signRequest(1653);
    m.day = uint8_t(day);
    m.paid = uint8_t(kind);
    if (sendOnce(m)) signLock().take();
}

void RequestSignReward() { sendOnce(signRequest(1655)); }

std::vector<Goods> SignIn::goodsOf(const SignItemInfo& reward) {
    std::vector<Goods> goods;
    for (const ItemInfo& item : Message::entries(reward.items, int(reward.count)))
        goods.push_back({.type = RewardItem, .id = item.id, .amount = item.count});
    return goods;
}

std::vector<Goods> SignIn::rewardOf(int day) const {
    return day >= 0 && day < Days ? goodsOf(m_cycle.rewards[day]) : std::vector<Goods>();
}
std::vector<Goods> SignIn::extraReward() const { return goodsOf(m_cycle.extra); }

int SignIn::price() const { return GetRetroactiveCost(m_cycle.paidDays); }

bool SignIn::canSignToday() const { return today() < Days && !isSigned(today()); }

int SignIn::GetSignRewardNum() const {
    if (!m_isKnown) return 0;
    const bool canTakeExtra = !isExtraTaken() && signedDays() >= neededDays();
    return canSignToday() + canTakeExtra;
}

void SignIn::_setNeedReqSign() {
    m_needsRequest = true;
    outdated();
}

bool SignIn::isAsking() { return listLock().isTaken(); }
bool SignIn::isSigning() { return signLock().isTaken(); }

void SignIn::MyReqSignInfo() {
    if (!m_needsRequest || isAsking()) return;
    auto m = request<MSG_REQUEST_SIGN_INFO>();
    m.userId = ownId();
    if (send(m)) listLock().take();
}

void SignIn::update(float seconds) {
    if (m_left <= 0) return;
    m_left = std::max(m_left - seconds, 0.f);
    if (m_left == 0) _setNeedReqSign();
}

void SignIn::Server_RespSignInfo(const MSG_RESP_SIGN_INFO& message) {
    // The first answer since the login: servers never send a `cycle` of 0.
    const bool isFirst = !m_cycle.cycle;
    m_cycle = message;
    m_isKnown = true;
    m_opensItself = isFirst && canSignToday();
    m_left = float(m_cycle.seconds);
    m_needsRequest = false;
    listLock().release();
    signLock().release();
    changed();
}

void SignIn::Server_RespSignInfoUpdate(const MSG_RESP_SIGN_INFO_UPDATE& m) {
    m_cycle.today = m.today;
    m_cycle.signedDays = m.signedDays;
    m_cycle.extraTaken = m.extraTaken;
    m_cycle.paidDays = m.paidDays;
    std::copy(std::begin(m.isSigned), std::end(m.isSigned), m_cycle.isSigned);
    signLock().release();
    changed();
}

void InstallSignIn() {
    Messages::on(*signIn, &SignIn::Server_RespSignInfo);
    Messages::on(*signIn, &SignIn::Server_RespSignInfoUpdate);
    Messages::on<MSG_RESP_SIGN_UP>(RespSignUp);
    Messages::on<MSG_RESP_SIGN_REWARD>(RespSignReward);
    PlayerHub::on(PlayerHub::Tick::SignIn, [](float seconds) { signIn->update(seconds); });
    PlayerHub::on(PlayerHub::Daily::SignIn, [] { signIn->_setNeedReqSign(); });
}
