#include "Classes/Logic/Festivals/PlayerFestival.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/FullStores.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"

PerAccount<PlayerFestival> playerFestivals{PlayerHub::Clear::Festivals};

namespace {

constexpr float EndsSoon = 60;  // seconds: a festival with less time left isn't worth a guide

enum : uint32_t { TextFailed = 550, TextTooLittle = 2204, TextTooOften = 2205 };

// If the player is in the Fair Tent, closes it and shows him why.
void closeScreen() {
    if (!Screens::isShown("FestivalFrame")) return;
    Screens::close("FestivalFrame", false);
    say(Texts::Over);
}

// The costs or rewards that are checked before a request: all before the first entry without an id, such as
// coins. The server checks the others.
std::vector<Goods> goodsWithIds(const FestivalGoods (&slots)[5]) {
    std::vector<Goods> goods;
    for (const FestivalGoods& slot : slots) {
        if (!slot.id) break;
        goods.push_back(slot);
    }
    return goods;
}

// If the swap takes two heroes, there are no other costs.
std::vector<Goods> costsOf(const PlayerFestival::Festival& festival, const FestivalExchange& exchange) {
    const bool twoHeroes = heroTables().GetHeroInfo(exchange.heroes[0].kind) &&
                           heroTables().GetHeroInfo(exchange.heroes[1].kind);
    return festival.takesHeroes() && twoHeroes ? std::vector<Goods>() : goodsWithIds(exchange.costs);
}

}  // namespace

// --- Current festivals

const PlayerFestival::Festival* PlayerFestival::GetFestivalInfo(int festival) const {
    const auto found = std::ranges::find(m_festivals, festival, &Festival::id);
    return found == m_festivals.end() ? nullptr : &*found;
}

float PlayerFestival::GetSurplusTime(int festival) const {
    const auto left = m_left.find(festival);
    return left == m_left.end() ? 0 : left->second;
}

bool PlayerFestival::IsOpen() const {
    return std::ranges::any_of(m_festivals,
                               [this](const Festival& f) { return f.isOpen() && GetSurplusTime(f.id) > 0; });
}

const PlayerFestival::Festival* PlayerFestival::GetFestivalInfoOpen() const {
    const Festival* last = nullptr;
    for (const Festival& festival : m_festivals) {
        if (!festival.isOpen()) continue;
        last = &festival;
        if (GetSurplusTime(festival.id) >= EndsSoon) break;
    }
    return last;
}

const FestivalExchange* PlayerFestival::GetFestivalExchange(int festival, int exchange) const {
    const Festival* info = IsOpen() ? GetFestivalInfo(festival) : nullptr;
    if (!info) return nullptr;
    for (const FestivalExchange& entry : Message::entries(info->exchanges, info->exchangeCount))
        if (entry.id == exchange) return &entry;
    return nullptr;
}

int PlayerFestival::GetFestivalExchangeNum(int festival, int exchange) const {
    const Festival* info = IsOpen() ? GetFestivalInfo(festival) : nullptr;
    if (!info) return 0;
    for (const Festival::Taken& taken : Message::entries(info->taken, info->takenCount))
        if (taken.exchange == exchange) return taken.times;
    return 0;
}

// --- Costs

int PlayerFestival::GetPlayerResType(int type) {
    return type >= RewardCredits ? 0 : listedKind(ResourceKinds, type);
}

int64_t PlayerFestival::GetFestivalResNum(const Goods& cost) {
    switch (cost.type) {
        case RewardItem: return CItemMgr::Instance()->GetItemNumByID(uint16_t(cost.id));
        case RewardCredits: return GetMainPlayer()->GetCredit();
        case RewardHeroSoul: return GetMainPlayer()->GetHeroManualChip(cost.id);
        default: return GetPlayerRes(GetPlayerResType(cost.type)).value;
    }
}

bool PlayerFestival::IsEnoughCoin(const Goods& cost) {
    // These are the kinds that `GetFestivalResNum` counts.
    const bool counted = GetPlayerResType(cost.type) || cost.type == RewardItem ||
                         cost.type == RewardCredits || cost.type == RewardHeroSoul;
    return counted && GetFestivalResNum(cost) >= cost.amount;
}

int64_t PlayerFestival::roomFor(const Goods& reward) {
    constexpr int64_t mostSouls = 50'000, mostPetCards = 50'000;
    const auto id = uint16_t(reward.id);
    const auto upTo = [](int64_t most, int64_t held) { return std::max<int64_t>(most - held, 0); };
    switch (reward.type) {
        case RewardItem: {
            const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
            return upTo(item ? item->StackNum : 0, CItemMgr::Instance()->GetItemNumByID(id));
        }
        case RewardHeroSoul: return upTo(mostSouls, GetMainPlayer()->GetHeroManualChip(id));
        case RewardPet: {
            const MSG_RESP_PETINFO_TEMP* pet = GetMainPlayer()->GetPetInfoById(id);
            return pet ? upTo(mostPetCards, pet->cards) : -1;
        }
        default: {
            const int kind = GetPlayerResType(reward.type);
            const PlayerResource held = GetPlayerRes(kind);
            return kind && held.cap >= 0 ? upTo(held.cap, held.value) : -1;
        }
    }
}

bool PlayerFestival::IsFestivalResItem(const Goods& slot) {
    const bool needsId = slot.type == RewardItem || slot.type == RewardHeroSoul || slot.type == RewardHero ||
                         slot.type == RewardPet;
    return slot.amount && (slot.id || !needsId);
}

std::vector<Goods> PlayerFestival::filled(const FestivalGoods (&slots)[5]) {
    std::vector<Goods> goods;
    for (const FestivalGoods& slot : slots) {
        if (!IsFestivalResItem(slot)) break;
        goods.push_back(slot);
    }
    return goods;
}

bool PlayerFestival::IsFestivalItemValid(uint16_t item) const {
    if (!IsOpen()) return false;
    for (const Festival& festival : m_festivals) {
        if (festival.takesHeroes()) continue;
        for (const FestivalExchange& exchange : Message::entries(festival.exchanges, festival.exchangeCount))
            for (const Goods& cost : filled(exchange.costs))
                if (cost.type == RewardItem && cost.id == item) return true;
    }
    return false;
}

// --- Swaps

bool PlayerFestival::hasRoomFor(const FestivalExchange& exchange, int count, FormBase* screen) const {
    std::vector<ItemInfo> items;
    for (const Goods& reward : goodsWithIds(exchange.rewards)) {
        const int64_t amount = int64_t(reward.amount) * count;
        if (reward.type == RewardItem) {
            items.push_back({uint16_t(reward.id), uint16_t(std::min<int64_t>(amount, UINT16_MAX))});
        } else if (const int kind = GetPlayerResType(reward.type); kind && IsPlayerResFull(kind, amount)) {
            sayResFull(kind);
            return false;
        }
    }
    const ADDITEM_ERROR error = CItemMgr::Instance()->CheckAddBunchItemToBagValid(items);
    if (error) CItemMgr::Instance()->ShowAddItemErrorTip(error, screen);
    return !error;
}

bool PlayerFestival::MyRequestFestivalExchange(int festival, int id, int count,
                                               const std::vector<uint32_t>& heroes, FormBase* screen) {
    const FestivalExchange* exchange = GetFestivalExchange(festival, id);
    if (!exchange || count < 1) return false;
    if (exchange->limit && GetFestivalExchangeNum(festival, id) + count > exchange->limit) return false;
    const std::vector<Goods> costs = costsOf(*GetFestivalInfo(festival), *exchange);
    // Only the costs of a single swap are checked here. The server checks the costs of all `count` swaps.
    if (!std::ranges::all_of(costs, IsEnoughCoin) || !hasRoomFor(*exchange, count, screen)) return false;
    if (!RequestFestivalExchange(uint8_t(festival), uint16_t(id), uint16_t(count), heroes)) return false;
    takeItems(costs, count);
    return true;
}

// Takes the items before the server does, so that the bag shows at once how many are left.
void PlayerFestival::takeItems(const std::vector<Goods>& costs, int count) {
    m_isTaking = true;
    for (const Goods& cost : costs) {
        if (cost.type != RewardItem) continue;
        const auto item = uint16_t(cost.id);
        const int held = CItemMgr::Instance()->GetItemNumByID(item);
        m_heldBefore.emplace(item, uint16_t(held));  // an item that costs twice keeps its first count
        const int64_t left = std::max<int64_t>(held - int64_t(cost.amount) * count, 0);
        CItemMgr::Instance()->UpdateOneItem({item, uint16_t(left)});
    }
    m_isTaking = false;
}

void PlayerFestival::giveBack() {
    for (const auto& [item, count] : std::exchange(m_heldBefore, {}))
        CItemMgr::Instance()->UpdateOneItem({item, count});
}

// If an item's count changes after the item was taken, `giveBack` doesn't restore the old count any more.
void PlayerFestival::itemCounted(uint16_t item) {
    if (!m_isTaking) m_heldBefore.erase(item);
}

void PlayerFestival::storeTimes(const MSG_RESP_FESTIVAL_EXCHANGE& m) {
    const auto festival = std::ranges::find(m_festivals, m.festival, &Festival::id);
    if (!IsOpen() || festival == m_festivals.end()) return;
    festival->takenCount = std::min<uint8_t>(festival->takenCount, std::size(festival->taken));
    const std::span known(festival->taken, festival->takenCount);
    const auto taken = std::ranges::find(known, m.exchange, &Festival::Taken::exchange);
    if (taken != known.end())
        taken->times = m.times;
    else if (festival->takenCount < std::size(festival->taken))
        festival->taken[festival->takenCount++] = {.exchange = m.exchange, .times = m.times};
}

void PlayerFestival::Server_RespFestivalExchange(const MSG_RESP_FESTIVAL_EXCHANGE& m) {
    using Answer = MSG_RESP_FESTIVAL_EXCHANGE;
    if (m.result != Answer::Done) giveBack();
    switch (Answer::Result(m.result)) {
        case Answer::Done:
            m_heldBefore.clear();
            say(Texts::GoodSwap);
            for (uint32_t hero : Message::entries(m.heroes, m.heroCount))
                GetMainPlayer()->RemoveHeroByID(hero);
            storeTimes(m);
            return swapped();
        case Answer::TooLittle: return say(TextTooLittle);
        case Answer::TooOften: return say(TextTooOften);
        case Answer::Failed: return say(TextFailed);
        case Answer::Over:
        case Answer::Closed: closeScreen(); return RequestFestivalInfo();
    }
}

// --- Messages and timers

void PlayerFestival::Server_RespFestivalInfo(const Festival& festival) {
    if (festival.number == 1) m_coming.clear();
    if (festival.state == Festival::Near || festival.isOpen()) m_coming.push_back(festival);
    if (festival.number != festival.ofAll) return;
    std::ranges::stable_sort(m_coming, {}, &Festival::order);
    m_festivals = std::exchange(m_coming, {});
    m_left.clear();
    for (const Festival& known : m_festivals) m_left[known.id] = float(known.seconds);
    UpdateFestivalBuilding();
    changed();
}

void PlayerFestival::Update(float seconds) {
    bool hasEnded = false;
    for (Festival& festival : m_festivals) {
        const auto left = m_left.find(festival.id);
        if (left == m_left.end()) continue;
        left->second = std::max(left->second - seconds, 0.f);
        if (left->second > 0 || !festival.isOpen()) continue;
        festival.seconds = 0;
        m_left.erase(left);  // a festival ends only once
        hasEnded = true;
    }
    if (!hasEnded) return;
    closeScreen();
    RequestFestivalInfo();
}

void PlayerFestival::clear(bool /*newUser*/) {
    emptied();
    *this = {};
}

void PlayerFestival::UpdateFestivalBuilding() const {
    if (GameLogic::Instance()->GetState() == StateMainCity)
        SceneManager::GetInstance()->GetSelfScene()->SetFestivalNodeStatus(IsOpen());
}

bool PlayerFestival::CheckFestivalGuide() const {
    UserLocalData* local = UserLocalData::Instance();
    if (!IsOpen() || StepManager::Instance()->IsRunning()) return false;
    const auto version = int32_t(m_festivals[0].guideText);
    if (local->GetNumber(LocalFestival) == version) return false;
    for (const auto& [festival, left] : m_left)
        if (left < EndsSoon) return false;
    local->SetFestivalVersion(version);
    local->FlushData(LocalFestival);
    StepManager::Instance()->ResetGuideSubStep(guideBit(Guide::Festival));
    return StepManager::Instance()->CheckGuideByFormShow(Guide::Festival);
}

void PlayerFestival::Server_RespFestivalBattleItem(const MSG_RESP_FESTIVAL_BATTLE_ITEM& m) {
    if (m.dropped) m_battleItem = m.item;
}
