#include "Classes/Logic/Goblin/Player_Npc.h"

#include <algorithm>
#include <vector>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/GoblinTable.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/GoblinMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/Random.h"

namespace {

enum : uint32_t { TextAllTentsTaken = 125007 };
constexpr const char* Box = "ui/res/bag/box.png";

SelfScene* home() { return SceneManager::GetInstance()->GetSelfScene(); }

// Whether the goblin has no tent.
bool isFree(const Goblin& goblin) { return goblin.building < 0; }

}  // namespace

Player_Npc* Player_Npc::Instance() {
    static Player_Npc goblins;
    return &goblins;
}

// --- Goblins in the town

Goblin* Player_Npc::GetGoblin(int id) const {
    auto found = m_goblins.find(uint8_t(id));
    return id < 0 || found == m_goblins.end() ? nullptr : found->second;
}

Goblin* Player_Npc::GetGoblinFromBuilding(int32_t tent) const {
    for (auto [id, goblin] : m_goblins)
        if (!isFree(*goblin) && goblin->building == tent) return goblin;
    return nullptr;
}

Goblin* Player_Npc::GetUsableGoblinWithEventForNode() const {
    for (auto [id, goblin] : m_goblins)
        if (isFree(*goblin)) return goblin;
    return nullptr;
}

int Player_Npc::GetUsableGoblinWithEventNum() const {
    return int(std::ranges::count_if(m_goblins, [](const auto& entry) { return isFree(*entry.second); }));
}

int Player_Npc::GetGoblinBuildingQueueMax() const {
    return goblinTable().GetGoblinEventNum(GetMainPlayer()->GetBuildingQueueMax());
}

Goblin* Player_Npc::GetBuildingCompleteGoblin() const {
    for (auto [id, goblin] : m_goblins) {
        const Building* tent = GetMainPlayer()->GetBuilding(goblin->building);
        if (tent && tent->IsIdle()) return goblin;
    }
    return nullptr;
}

void Player_Npc::remove(uint8_t id) {
    GameObjectManager::Instance()->DestoryObject(m_goblins.at(id));
    m_goblins.erase(id);
}

void Player_Npc::RemoveGoblinFromBuilding(int32_t tent) {
    if (const Goblin* goblin = GetGoblinFromBuilding(tent)) remove(uint8_t(goblin->GetID()));
}

void Player_Npc::Server_RespGoblinEventInfo(const MSG_RESP_GOBLIN_EVENT_INFO& m) {
    m_refresh = float(m.refresh);
    for (const GoblinEventInfo& event : Message::entries(m.goblins, m.count)) {
        if (m_goblins.contains(event.id)) continue;
        auto* goblin =
            static_cast<Goblin*>(GameObjectManager::Instance()->CreateObject(ObjectGoblin, event.kind));
        if (!goblin) continue;
        goblin->SetEventData(event);
        m_goblins[event.id] = goblin;
    }
}

void Player_Npc::Clear() {
    while (!m_goblins.empty()) remove(m_goblins.begin()->first);
    m_chosen = NoGoblin;
    m_refresh = 0;
}

void Player_Npc::Update(float seconds) {
    constexpr float askAgainAfter = 60;  // seconds
    if (m_refresh <= 0) return;
    m_refresh -= seconds;
    if (m_refresh > 0) return;
    m_refresh = askAgainAfter;  // the answer replaces this time
    RequestGoblinEventInfo();
}

// The free goblins leave. New ones are requested after a random time, so that not all players ask at once.
void Player_Npc::RefreshDailyData() {
    constexpr float spread = 100;  // seconds
    // The guide is closed, since its goblin leaves.
    if (StepManager::Instance()->IsRunning(Guide::Goblin)) Screens::close("GuideFrameGoblin", true);
    goblinsLeave();
    while (const Goblin* free = GetUsableGoblinWithEventForNode()) remove(uint8_t(free->GetID()));
    m_chosen = NoGoblin;
    m_refresh = (1 - engine::random01()) * spread;  // never 0, which would mean that no request is needed
}

// --- Inviting one

Player_Npc::Room Player_Npc::CheckCreateBuilding(bool showHint) const {
    if (GetGoblinBuildingQueueNum() < GetGoblinBuildingQueueMax()) return RoomFree;
    const Room room = GetBuildingCompleteGoblin() ? RoomFinished : RoomTaken;
    if (showHint && room == RoomTaken) say(TextAllTentsTaken);
    if (showHint && room == RoomFinished) Alerts::ask(AlertTakeFromGoblin);
    return room;
}

void Player_Npc::choose(const Goblin& goblin) {
    home()->TestAddBuilding(goblin.GetEventInfo()->BuildingId);
    m_chosen = goblin.GetID();
}

void Player_Npc::RequestGoblinEventTrigger(uint16_t x, uint16_t y, bool credits) {
    const Goblin* goblin = GetGoblin(m_chosen);
    if (!goblin) return say(Texts::NotNow);
    auto m = request<MSG_REQUEST_GOBLIN_EVENT_TRIGGER>();
    m.one = 1;
    m.event = goblin->GetBaseID();
    m.goblin = uint8_t(goblin->GetID());
    m.credits = credits;
    m.x = x;
    m.y = y;
    send(m);
}

void Player_Npc::Server_RespGoblinEventTrigger(const MSG_RESP_GOBLIN_EVENT_TRIGGER& m) {
    if (m.error) return say(Texts::NotNow);
    if (Goblin* goblin = GetGoblin(m.goblin)) goblin->building = m.building;
    home()->UpdateNpcGoblin();
    if (Building* tent = GetMainPlayer()->GetBuilding(m.building)) home()->UpdateHouseTips(tent);
}

void Player_Npc::CheckGoblinGuide() {
    StepManager* tutorial = StepManager::Instance();
    if (tutorial->IsGuideFinish(Guide::Goblin) || m_goblins.empty()) return;
    if (IsGoblinGuideFinish())
        tutorial->FinishGuide(Guide::Goblin);
    else
        tutorial->CheckGuideByFormShow(Guide::Goblin);
}

// --- Taking a goblin's products

T_GoblinEvent Player_Npc::GetMyGoblinEventReceive(const T_GoblinEvent& event, int multiplier) {
    T_GoblinEvent mine = event;
    const T_NobilityInfo* rank = GetMainPlayer()->GetNobilibyInfo();
    if (!rank) return mine;  // unchanged, whatever the multiplier
    const auto more = [&](double amount) { return multiplier * (amount + amount / 100 * rank->GoblinAdd); };
    for (ItemInfo& item : mine.Item) item.count = uint16_t(more(item.count));
    mine.BaseYield = int32_t(more(event.BaseYield));
    return mine;
}

std::string Player_Npc::GetGoblinRewardResIco(int type) { return GetResIco(resourceOfCost(type)); }

std::string Player_Npc::GetGoblinRewardRes(uint16_t event) {
    const T_GoblinEvent* row = goblinTable().GetGoblinEventInfo(event);
    if (row && row->Type != CostItem) return GetGoblinRewardResIco(row->Type);
    const T_ItemInfo* item =
        row && !row->Item.empty() ? itemTables().GetItemDBInfo(row->Item.front().id) : nullptr;
    return item ? item->IconPath : Box;
}

void Player_Npc::ShowGoblinReceive() {
    if (Goblin* goblin = GetBuildingCompleteGoblin()) goblinDone(goblin);
}

bool Player_Npc::CheckGainResValid(int32_t tent, int multiplier) const {
    const Building* building = GetMainPlayer()->GetBuilding(tent);
    const Goblin* goblin = GetGoblinFromBuilding(tent);
    if (!building || !building->isA(HouseType::Tent) || !goblin) return false;
    const T_GoblinEvent reward = GetMyGoblinEventReceive(*goblin->GetEventInfo(), multiplier);
    if (reward.Type == CostItem) return !CItemMgr::Instance()->CheckBunchItemsIsFull(reward.Item, nullptr);
    const int kind = resourceOfCost(reward.Type);
    const bool fits = kind && !IsPlayerResFull(kind, reward.BaseYield);
    if (!fits) say(Texts::NoStoreRoom);
    return fits;
}

void Player_Npc::GainResBuilding(int32_t tent, uint8_t multiplier) {
    Building* building = GetMainPlayer()->GetBuilding(tent);
    if (!building || !building->isA(HouseType::Tent)) return;
    home()->deselect();
    GetMainPlayer()->PickUpGameObject(nullptr);
    auto m = request<MSG_REQUEST_GOBLIN_RECEIVE>();
    m.building = tent;
    m.multiplier = multiplier;
    sendOnce(m);
    home()->UpdateHouseTips(building);
}

void Player_Npc::Server_RespGoblinReceive(const MSG_RESP_GOBLIN_RECEIVE& m) {
    if (m.error) return;
    RemoveGoblinFromBuilding(m.building);
    Building* tent = GetMainPlayer()->GetBuilding(m.building);
    if (!tent || GameLogic::Instance()->GetState() != StateMainCity) return;
    home()->UpdateHouseTips(tent);
    home()->NodeMoveEnd(false);
    if (!tent->GetNode()) return;
    std::vector<NodeTips::Gain> gains;
    for (const ItemInfo& item : Message::entries(m.items, m.type == CostItem ? m.itemCount : 0))
        if (const T_ItemInfo* row = itemTables().GetItemDBInfo(item.id))
            gains.push_back({.picture = row->IconPath, .count = item.count});
    if (gains.empty()) gains.push_back({.picture = GetGoblinRewardResIco(m.type), .count = m.amount});
    NodeTips::floatGains(tent->GetNode(), gains);
}

// --- In the town

// Shows or hides the bubble over a tent whose goblin is done. It is defined here since the scene itself doesn't
// know the goblins.
void SelfScene::UpdateGoblinBuildingGainres(Building* tent, bool show) {
    if (!tent->GetNode() || gameState() != StateMainCity) return;
    const Goblin* goblin = Player_Npc::Instance()->GetGoblinFromBuilding(tent->GetID());
    if (!show || !goblin) return NodeTips::hide(tent->GetNode(), Tip::Gather);
    const auto take = [](D_Control* part) {
        Player_Npc::goblinDone(Player_Npc::Instance()->GetGoblinFromBuilding(part->getTag()));
    };
    const std::string picture = Player_Npc::GetGoblinRewardRes(goblin->GetBaseID());
    NodeTips::showBubble(tent->GetNode(), Tip::Gather, {.picture = picture}, tent->GetID(),
                         engine::bind(this, take));
}

void InstallGoblins() {
    Player_Npc* goblins = Player_Npc::Instance();
    // Connects the goblins with the town: their bubble, placing their tents, and their working time.
    const auto showOffers = [](Building*) {
        if (Player_Power::Instance()->CheckFeatureOpen(FeatureGoblin)) Player_Npc::offers();
    };
    HomeNews::on(News::Goblin,
                 {.waits = [=] { return goblins->GetUsableGoblinWithEventNum() > 0; }, .open = showOffers});
    GameAIManager::goblinArrived.listen([=] { goblins->CheckGoblinGuide(); });
    SelfScene::placingEnded.listen([=] { goblins->forgetChosen(); });
    SceneHub::get().houses.tentSeconds = [=](const Building& tent) {
        const Goblin* goblin = goblins->GetGoblinFromBuilding(tent.GetID());
        return goblin ? int(goblin->GetEventInfo()->ProductionTime) : 0;
    };
    Messages::on(*goblins, &Player_Npc::Server_RespGoblinEventInfo);
    constexpr uint16_t changedGoblins = 1343;  // number of a message that needs no reaction
    Messages::on(changedGoblins, [] {});
    Messages::on(*goblins, &Player_Npc::Server_RespGoblinEventTrigger);
    Messages::on(*goblins, &Player_Npc::Server_RespGoblinReceive);
    PlayerHub::on(PlayerHub::Clear::Npcs, [=] { goblins->Clear(); });
    Notices::on(Notices::GoblinGuide, [=] {
        goblins->CheckGoblinGuide();
        return StepManager::Instance()->IsRunning();
    });
    PlayerHub::on(PlayerHub::Tick::Npcs, [=](float seconds) { goblins->Update(seconds); });
    PlayerHub::on(PlayerHub::Daily::Npcs, [=] { goblins->RefreshDailyData(); });
    Alerts::ok(AlertTakeFromGoblin, [=](const AlertArgs&) { goblins->ShowGoblinReceive(); });
    PaidActions::on(PayGoblinTwice,
                    [=](int32_t tent, uint8_t multiplier) { goblins->GainResBuilding(tent, multiplier); });
}
