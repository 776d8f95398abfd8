#include "Classes/Logic/SandTable/SandTableField.h"

#include <cmath>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/SandTableTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/PuzzleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/UIEffectPlayer.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/Widgets/D_Canvas.h"

namespace {

constexpr int OwnFieldPicture = 20312, SurprisePicture = 20338, ChestPicture = 20337;
constexpr int ShineEffects[] = {78, 79};
constexpr uint16_t ResourceSound = 168, EventSound = 171, SharedSound = 150, GrownSound = 151;
constexpr double GivesEvery = 5;     // seconds after which a field gives ink
constexpr double Worthwhile = 0.05;  // share of a field's capacity from which its bubble is shown
// The next field is drawn directly above this one. So bubbles and bars are placed lower, over their own
// field.
constexpr float BubbleOnField = -130, BarOnField = -180;

PuzzleScene* map() {
    if (GameLogic::Instance()->GetState() != StateSandTable) return nullptr;
    return SceneManager::GetInstance()->FindScene<PuzzleScene>(SceneKind::SandTable);
}

bool presentsRewards() { return Screens::isShown("GetRewardFrame"); }

}  // namespace

SandTableField::SandTableField(int cell)
    : GridField(ObjectSandTableField, cell), m_plot(StaticDB_ST::Instance()->GetSTLPlotInfo(cell)) {
    // A house needs nothing from the server, only its picture. Fields for ink, finds and guards are empty
    // until the server has sent their contents.
    m_status = GetType() == Origin ? Active : IsFunc() ? Unknown : Empty;
}

// --- Data of the tables

const T_STL_BuildInfo* SandTableField::building() const {
    if (!GivesInk()) return nullptr;
    return sandTableTables().GetBuildInfoSTL(GetType() == Resource ? OwnBuilding : SharedBuilding);
}

const T_STL_BuildLvlInfo* SandTableField::nextLevel() const {
    if (!building()) return nullptr;
    const T_STL_BuildLvlInfo* next =
        sandTableTables().GetBuildSTLLvlInfo(building()->Id, uint8_t(GetLvl() + 1));
    return next && next->cost && next->level <= GetPuzzlePlayer()->level ? next : nullptr;
}

const T_STL_Event* SandTableField::event() const {
    return GetType() == Event && m_entry.id ? sandTableTables().GetSTLEvent(m_entry.id) : nullptr;
}

bool SandTableField::IsOwer() const { return m_owner == GetMainPlayer()->GetUserId(); }

// --- Contents of the field

void SandTableField::SyncSandTableBuild(const MSG_RESP_SANDTABLEBUILDINFO_TEMP* entry) {
    if (!entry) {
        clear(Empty);
        m_level = nullptr;
        SetStorage(0);
        return removeNode();
    }
    const int before = GetLvl();
    m_level = sandTableTables().GetBuildSTLLvlInfo(OwnBuilding, entry->level);
    SetStorage(entry->stored);
    if (!GetNode())
        show(OwnFieldPicture, !m_reachable, GetLvl());
    else if (before != GetLvl())
        endWork();
    if (m_selected) offersChanged();
}

void SandTableField::SyncSandTablePvpField(const MSG_RESP_SANDTABLEPVPFIELD_TEMP* entry) {
    if (!entry) {
        clear(Empty);
        return removeNode();
    }
    m_level = sandTableTables().GetBuildSTLLvlInfoByExp(SharedBuilding, entry->exp);
    m_owner = entry->owner;
    if (!m_grows) m_remaining = float(m_whole = 0);
    SetStorage(entry->toGather > 0 ? entry->toGather : IsOwer() ? entry->stored : 0);
    if (entry->toGather > 0) m_ready = true;
    m_status = Active;
    if (!GetNode()) show(m_plot->ImgId2, !m_reachable);
    if (m_selected) offersChanged();
}

void SandTableField::SyncSandTableEvent(const MSG_RESP_SANDTABLEVENT_TEMP* entry) {
    if (entry && *entry == m_entry && (GetNode() || m_reshow > 0)) return;
    if (!entry || entry->state == entry->Over) {
        clear(Empty);
        if (m_mark == NoMark) removeNode();
        return;
    }
    const int before = eventLook();
    m_entry = *entry;
    if (m_mark != NoMark || eventLook() != before) SyncAdvancedEvent(NoMark), removeNode();
    // The new event appears after the reward for the last one was shown.
    constexpr float seconds = 2;
    showEventAfterRewards(seconds);
}

void SandTableField::SyncSandTableEctype(const MSG_RESP_SANDTABLEVENT_TEMP* entry) {
    if (entry && *entry == m_entry && GetNode()) return;
    if (!entry || entry->state == entry->Over) {
        clear(Empty);
        if (m_mark == NoMark) removeNode();
        return;
    }
    if (m_mark != NoMark || m_entry.id != entry->id) SyncAdvancedEvent(NoMark), removeNode(), m_head = 0;
    m_entry = *entry;
    if (!m_head) m_head = StaticDB_ST::Instance()->GetSTMonsterTeamHead(entry->id);
    if (GetNode() || !map()) return;
    INode* leader = m_head ? ActionPlayer::GetInstance()->GetHeroNodeByHeroBaseId(m_head) : nullptr;
    m_status = leader ? Active : Empty;
    if (!leader) return;
    map()->AddBuilding({.block = cell(), .status = ActionStand, .record = this}, PuzzleScene::Animated,
                       leader);
    appearShining();
}

void SandTableField::SyncSandTableFunc() {
    if (!GetNode()) show(m_plot->ImgId2, !m_reachable);
}

// Changes the field's mark. While a guard or an event is there, it can only be removed.
void SandTableField::SyncAdvancedEvent(Mark mark) {
    if (mark == NoMark ? m_mark == NoMark : IsActive() || (m_mark == mark && GetNode())) return;
    m_mark = mark;
    if (!IsActive()) removeNode();
    if (mark != NoMark && map())
        map()->AddBuilding({.block = cell(),
                            .node = mark == Chest ? ChestPicture : SurprisePicture,
                            .status = 1,
                            .record = this},
                           PuzzleScene::Animated);
    if (m_selected) offersChanged();
}

void SandTableField::show(int node, int status, int level) {
    if (!map()) return;
    map()->AddBuilding({.block = cell(), .node = node, .status = status, .record = this, .level = level},
                       PuzzleScene::Animated);
    m_status = Active;
    if (GetType() == Event) appearShining();
}

void SandTableField::appearShining() {
    if (GetPuzzlePlayer()->GetLoaderState() != PuzzlePlayer::Runs || !GetNode()) return;
    stopShining();
    for (int effect : ShineEffects)
        m_shine.push_back(UIEffectPlayer::GetInstance()->PlayEffect(effect, GetNode()));
}

void SandTableField::stopShining() {
    for (int effect : std::exchange(m_shine, {}))
        UIEffectPlayer::GetInstance()->StopEffect(effect, UIEffectPlayer::Quietly);
}

void SandTableField::removeNode() {
    stopShining();
    auto* scene = SceneManager::GetInstance()->FindScene<PuzzleScene>(SceneKind::SandTable);
    if (scene) scene->RemoveBuilding(this);
}

void SandTableField::clear(Status status) {
    if (m_selected) contentRemoved();
    if (m_selected)
        for (const char* screen : {"STL_EventInfoFrame", "SandTableMonsterFrame"})
            Screens::close(screen, false);
    ClearSelected();
    m_status = status;
    m_entry = {};
    m_head = m_whole = 0;
    m_remaining = m_reshow = 0;
    m_grows = false;
}

// The status of an event's picture, which depends on the key that it needs.
int SandTableField::eventLook() const {
    enum { Plain = 1, WithSilverLock = 2, WithCopperLock = 3 };
    const int key = event() ? event()->Condition_Item : 0;
    return key == CopperKey ? WithCopperLock : key == SilverKey ? WithSilverLock : Plain;
}

// --- The picture of the field

void SandTableField::SetCanReach(bool reachable) {
    if (std::exchange(m_reachable, reachable) == reachable || !map()) return;
    map()->SetPuzzleStatus(cell(), !reachable);
    if (GetNode() && GetType() != Monster && GetType() != Event) map()->SetBuildingStatus(this, !reachable);
}

void SandTableField::SetSelected() {
    const int type = GetType();
    if (IsActive() && (type == Resource || type == Event || type == Shared))
        AudioManager::Instance()->PlayEffect(type == Resource ? ResourceSound
                                             : type == Event  ? EventSound
                                                              : SharedSound);
    if (!std::exchange(m_selected, true)) changeLook(true);
}

void SandTableField::ClearSelected() {
    if (std::exchange(m_selected, false)) changeLook(false);
}

// Changes the picture of fields that look different while they are selected. The picture of a selected event
// also shows whether the player lacks its key.
void SandTableField::changeLook(bool selected) {
    if (!m_plot || !m_plot->ImgId3 || !IsActive() || !m_reachable || !GetNode() || !map()) return;
    int status = selected;
    if (GetType() == Event) {
        constexpr int locked = 9;
        const bool lacksKey =
            !event() || !CItemMgr::Instance()->GetItemNumByID(uint16_t(event()->Condition_Item));
        status = eventLook() + (selected && lacksKey ? locked : 0);
    } else if (GetType() != Shared && !IsFunc()) {
        return;
    }
    removeNode();
    map()->AddBuilding({.block = cell(),
                        .node = selected ? m_plot->ImgId3 : m_plot->ImgId2,
                        .status = status,
                        .record = this},
                       PuzzleScene::AtOnce);
    UpdateProgress();
    UpdateBubble();
}

void SandTableField::OnArrived() {
    SetSelected();
    offersChanged();
    const ScreenTarget here{.id = cell()};
    if (IsActive() && GetType() == Event) return Screens::show("STL_EventInfoFrame", here);
    if (IsActive() && GetType() == Monster) return Screens::show("SandTableMonsterFrame", here);
    if (m_mark == Surprise) RequestAdvancedEventTrigger(TriggerHere, cell());
    if (m_mark == Chest) Screens::show("ST_StreasureChestFrame");
}

void SandTableField::OnExit() {
    clear(GetType() == Origin ? Active : Unknown);
    m_mark = NoMark;
    removeNode();
    m_reachable = false;
}

// --- Ink

bool SandTableField::isWorthwhile(double amount) const {
    return m_level && amount >= Worthwhile * m_level->Resources_Stored && amount >= 1;
}

void SandTableField::SetStorage(double amount) {
    m_ready = isWorthwhile(amount);
    store(amount);
}

void SandTableField::store(double amount) {
    m_stored = amount;
    m_worked = 0;
    GetPuzzlePlayer()->keepStorage(*this);
    inkChanged(cell());
    UpdateBubble();
}

void SandTableField::RequestGainRes() {
    if (GetType() == Shared) {
        if (const auto* record = GetPuzzlePlayer()->GetSandTablePvpFieldById(cell()))
            RequestCollectPvpField(record->id);
    } else {
        RequestGainSandTableBuildRes(cell());
    }
    SetStorage(0);
}

void SandTableField::produce(float seconds) {
    if (!m_level || !m_level->Resource_Productivity || (GetType() == Shared && !IsOwer())) return;
    m_worked += seconds;
    const double times = std::floor(m_worked / GivesEvery);
    if (times < 1) return;
    constexpr double timesAnHour = 3600 / GivesEvery;
    const double left = m_worked - times * GivesEvery, full = m_level->Resources_Stored;
    const double grown = m_stored + times * m_level->Resource_Productivity / timesAnHour;
    // What another player has left for the owner may be more than the field can hold.
    const double amount = std::max(m_stored, std::min(grown, full));
    // `m_ready` isn't reset here: a new owner may collect what is there, however little it is.
    m_ready |= isWorthwhile(amount);
    store(amount);
    m_worked = m_stored < full ? left : 0;
}

// --- Upgrades

void SandTableField::SyncUpgradeResBuild(const MSG_RESP_UPGRADESANDTABLERESBUILD& entry) {
    const T_STL_BuildLvlInfo* reached = sandTableTables().GetBuildSTLLvlInfo(OwnBuilding, entry.level);
    if (!GetNode() || !m_level || !reached || reached->level <= m_level->level) return;
    m_level = reached;
    SetStorage(entry.stored);
    beginWork();
}

void SandTableField::beginWork() {
    if (!GetNode() || !m_level) return;
    m_grows = true;
    m_remaining = float(m_whole = m_level->UpTime);
    if (!m_whole) endWork();
    UpdateBubble();
    UpdateProgress();
    if (m_selected) offersChanged();
}

void SandTableField::endWork() {
    m_grows = false;
    m_status = Active;
    if (map() && GetNode()) {
        map()->SetBuildingLevel(this, GetLvl());
        map()->PlayUpdateAction(cell());
        AudioManager::Instance()->PlayEffect(GrownSound);
    }
    if (m_selected) offersChanged();
}

// Counts the time of an upgrade, or the time in which the field of another player is protected.
void SandTableField::countTime(float seconds) {
    constexpr int protection = SandTableRules::ProtectionSeconds;
    const auto* record = GetType() == Shared ? GetPuzzlePlayer()->GetSandTablePvpFieldById(cell()) : nullptr;
    const bool isProtected = record && !IsOwer() && record->seconds < protection;
    if (isProtected && m_remaining == 0) {
        m_remaining = float(std::max(record->seconds, 0) - protection);  // a server may send any number
        m_whole = protection;
        return;
    }
    if (!m_whole) return;
    m_remaining =
        m_remaining > 0 ? std::max(m_remaining - seconds, 0.f) : std::min(m_remaining + seconds, 0.f);
    if (m_remaining != 0) return;
    m_whole = 0;
    if (m_grows) endWork();
}

void SandTableField::showEventAfterRewards(float pause) {
    if (presentsRewards())
        m_reshow = pause;
    else if (!GetNode())
        show(m_plot->ImgId2, eventLook());
}

void SandTableField::showNextEvent(float seconds) {
    if (m_reshow <= 0 || (m_reshow -= seconds) > 0) return;
    constexpr float again = 0.5f;
    showEventAfterRewards(again);
}

void SandTableField::Update(float seconds) {
    showNextEvent(seconds);
    if (!GivesInk()) return;
    produce(seconds);
    countTime(seconds);
    UpdateBubble();
    UpdateProgress();
}

// --- The bubble and the bar above the field

void SandTableField::UpdateBubble() {
    if (!GetNode() || !map() || !GivesInk()) return;
    const bool hasRoom = GetMainPlayer()->GetBlueEssence() < SandTableRules::MostInk;
    if (!m_ready || !hasRoom || !IsActive()) return NodeTips::hide(GetNode(), Tip::Gather);
    NodeTips::showBubble(GetNode(), Tip::Gather, {"ui/res/blueCrystal.png"}, cell(),
                         engine::bind(GetPuzzlePlayer(), [](D_Control* bubble) {
                             PuzzlePlayer* player = GetPuzzlePlayer();
                             if (SandTableField* field = player->GetField(bubble->getTag()))
                                 player->GainResource(field, true);
                         }));
    NodeTips::find(GetNode(), Tip::Gather)
        ->setPositionY(GetNode()->GetTipPoint().y + BubbleOnField / GetNode()->getScale());
    NodeTips::hide(GetNode(), Tip::Progress);
}

void SandTableField::UpdateProgress() {
    if (!GetNode() || !map() || !GivesInk()) return;
    const engine::Node* bubble = NodeTips::find(GetNode(), Tip::Gather);
    const bool ofOthers = GetType() == Shared && m_owner > 0 && !IsOwer() && m_remaining <= 0;
    if ((bubble && bubble->isVisible()) || (!m_whole && !ofOthers))
        return NodeTips::hide(GetNode(), Tip::Progress);
    const int left = int(std::lround(std::abs(m_remaining)));
    NodeTips::Bar bar{.value = m_whole - left, .whole = m_whole};
    if (m_whole) bar.text = left < 1 ? secondsText(0) : timeLeftText(left);
    if (ofOthers) bar.sign = m_remaining < 0 ? "ui/res/flame_defend.png" : "ui/res/flame_grab.png";
    NodeTips::showBar(GetNode(), Tip::Progress, bar);
    if (!m_whole) return;
    constexpr float height = 24;
    auto* tip = static_cast<D_Canvas*>(NodeTips::find(GetNode(), Tip::Progress));
    for (auto [part, above] : {std::pair("Progress", 0.f), {"Time", height}, {"Sign", 0.f}})
        if (D_Control* control = tip->GetControl(part)) control->setPositionY(BarOnField + above);
}
