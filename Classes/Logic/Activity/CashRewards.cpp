#include "Classes/Logic/Activity/CashRewards.h"

#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/CashRewardsMessages.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Net/RoleInfo.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/JavaEvents.h"

PerAccount<CashRewards> cashRewards{PlayerHub::Clear::CashReward};

namespace {
// Sends message 1905 at once, since most tasks lead out of the game.
void RequesGainCashAward(int task, bool take) {
    auto m = request<MSG_REQUEST_GAINCASHAWARD>();
    m.take = take;
    m.task = uint8_t(task);
    constexpr bool immediate = true, force = false;
    NetMessage::Instance()->SendNetMessage(m.head, immediate, force, Change{});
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

void CashRewards::CompletedCashReward(int task) const { RequesGainCashAward(task, false); }
void CashRewards::GainCashReward(int task) const { RequesGainCashAward(task, true); }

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
    CashRewards& rewards = *cashRewards;
    Messages::on<MSG_RESP_GAINCASHAWARD>([&](auto& message) { rewards.SetCashReward(message.mask); });
    Messages::on<MSG_RESP_SHAREINFOSTATUS>(
        [&](auto& m) { rewards.setInvitation(m.isOn ? std::optional(text(m.text)) : std::nullopt); });
    PlayerHub::on(PlayerHub::Snapshot::CashReward,
                  [&](const MSG_RESP_ROLEINFO& role) { rewards.SetCashReward(uint32_t(role.cashReward)); });
    javaEvents().friendsInvited = [&] { rewards.CompletedCashReward(CashRewards::BringBackFriends); };
}
