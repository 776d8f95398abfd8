#include "Classes/Logic/Activity/CashRewards.h"

#include <utility>

#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/CashRewardsMessages.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Net/RoleInfo.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/JavaEvents.h"

PerAccount<CashRewards> cashRewards{PlayerHub::Clear::CashReward};

namespace {

enum Step : uint8_t { IsDone = 0, TakeReward = 1 };  // for `take` of the message

// Sends message 1905 at once, since most tasks lead out of the game.
void RequesGainCashAward(int task, Step step) {
    auto m = request<MSG_REQUEST_GAINCASHAWARD>();
    m.take = step;
    m.task = uint8_t(task);
    sendAnyway(m);
    NetMessage::Instance()->SendAll();
}

}  // namespace

void CashRewards::SetCashReward(uint32_t mask) {
    m_mask = mask;
    changed();
    City::recount(TipRewards);
}

CashRewards::Status CashRewards::GetRewardStatus(int task) const {
    if (task < 0 || task >= MaskTasks) return Open;
    if (m_mask >> (task + MaskTasks) & 1) return Taken;
    return m_mask >> task & 1 ? Done : Open;
}

void CashRewards::CompletedCashReward(int task) const { RequesGainCashAward(task, IsDone); }
void CashRewards::GainCashReward(int task) const { RequesGainCashAward(task, TakeReward); }

void CashRewards::tellDone(int task) {
    if (m_told >> task & 1) return;
    m_told |= 1u << task;
    CompletedCashReward(task);
}

void CashRewards::setInvitation(std::optional<std::string> text) {
    m_invitation = std::move(text);
    changed();
}

void InstallCashRewards() {
    Messages::on<MSG_RESP_GAINCASHAWARD>([](auto& m) { cashRewards->SetCashReward(m.mask); });
    Messages::on<MSG_RESP_SHAREINFOSTATUS>(
        [](auto& m) { cashRewards->setInvitation(m.isOn ? std::optional(text(m.text)) : std::nullopt); });
    PlayerHub::on(PlayerHub::Snapshot::CashReward, [](const MSG_RESP_ROLEINFO& role) {
        cashRewards->SetCashReward(uint32_t(role.cashReward));
    });
    javaEvents().friendsInvited = [] { cashRewards->CompletedCashReward(CashRewards::BringBackFriends); };
}
