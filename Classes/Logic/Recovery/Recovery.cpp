#include "Classes/Logic/Recovery/Recovery.h"

#include "Classes/Data/EventTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Net/NetCenter/RecoveryMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"

PerAccount<Recovery> recovery{PlayerHub::Clear::Recovery};

namespace {

bool isFull(const Goods& reward) { return IsPlayerRewardTypeResFull(reward.type, reward.amount); }

}  // namespace

std::vector<Goods> ResourcesBackReward::rewards(MissedShare share) const {
    const auto part = [share](uint32_t all) { return int32_t(share == HalfForFree ? all / 2 : all); };
    std::vector<Goods> result;
    for (const Goods& reward :
         {Goods{RewardCredits, 0, part(credits)}, Goods{RewardMoney, 0, part(money)},
          Goods{RewardCrystal, 0, part(crystal)}, Goods{RewardHonor, 0, part(honor)},
          Goods{RewardKeepsakes, 0, part(keepsakes)}, Goods{RewardMerit, 0, part(merit)},
          Goods{RewardScore, 0, part(score)}, Goods{RewardBlueEssence, 0, part(blueEssence)},
          Goods{RewardRedEssence, 0, part(redEssence)}})
        if (reward.amount > 0) result.push_back(reward);
    if (item.count) result.push_back({RewardItem, item.id, part(item.count)});
    return result;
}

int ResourcesBackReward::price() const {
    constexpr int withoutRow = 100;
    // The table's ids begin with 1.
    const T_ResRecovery* row = eventTables().GetResourceRecovery(activity + 1);
    return row ? missed * row->SingleCash : withoutRow;
}

const ResourcesBackReward* Recovery::offer(int activity) const {
    for (const ResourcesBackReward& offer : m_offers)
        if (offer.activity == activity) return &offer;
    return nullptr;
}

Recovery::Room Recovery::CheckResFullState(int activity, MissedShare share) const {
    const ResourcesBackReward* missed = offer(activity);
    if (!missed) return Fits;
    for (const Goods& reward : missed->rewards(share)) {
        if (reward.type != RewardItem) {
            if (isFull(reward)) return ResourceFull;
            continue;
        }
        const auto id = uint16_t(reward.id);
        const CItemMgr* bag = CItemMgr::Instance();
        const int held = bag->GetItemNumByID(id);
        const T_ItemInfo* row = itemTables().GetItemDBInfo(id);
        if (!held && !bag->GetEmptyItemGridNum()) return NoCell;
        if (held && row && held + reward.amount > row->StackNum) return StackFull;
    }
    return Fits;
}

bool Recovery::exceedsStores(int activity, MissedShare share) const {
    const ResourcesBackReward* missed = offer(activity);
    if (!missed) return false;
    for (const Goods& reward : missed->rewards(share))
        if ((reward.type == RewardMoney || reward.type == RewardCrystal) && isFull(reward)) return true;
    return false;
}

void Recovery::Server_RespInfo(const MSG_RESP_RESOURCEBACK_INFO& m) {
    if (m.result) return;
    const auto offers = Message::entries(m.offers, m.count);
    m_offers.assign(offers.begin(), offers.end());
    changed();
}

void Recovery::Server_RespGet(const MSG_RESP_RESOURCEBACK_GET& m) {
    if (m.result == m.NoRoom) say(m.bagFull ? Texts::BagTooFull : Texts::StoresFull);
    if (m.result == m.TooPoor) say(Texts::NeedSparks);
    if (m.result) return;
    say(Texts::ThisOneIsYours);
    const ResourcesBackReward* taken = offer(m.activity);
    if (!taken) return;
    m_offers.erase(m_offers.begin() + (taken - m_offers.data()));
    changed();
}

void RequestResourceRecoveryInfos() { send(request(1670)); }

void RequestGetResourceRecovery(int activity, MissedShare share) {
    auto m = request<MSG_REQUEST_GETRESOURCEBACK>();
    m.all = uint8_t(share);
    m.activity = uint8_t(activity);
    sendOnce(m);
}
