#include "Classes/Logic/SandTable/SandTableField.h"

#include "Classes/Data/GameStates.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/scene/PuzzleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/UIEffectPlayer.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/AudioManager.h"

namespace {

constexpr int SurpriseNode = 20338, ChestNode = 20337;
constexpr int ShineEffects[] = {78, 79};

PuzzleScene* findScene() { return SceneManager::GetInstance()->FindScene<PuzzleScene>(SceneKind::SandTable); }

}  // namespace

PuzzleScene* SandTableField::map() {
    return GameLogic::Instance()->GetState() == StateSandTable ? findScene() : nullptr;
}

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
        show(ResourceNode, reachLook(), GetLvl());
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
    if (!m_grows) {
        m_whole = 0;
        m_remaining = 0;
    }
    if (entry->toGather > 0) {
        SetStorage(entry->toGather);
        m_ready = true;  // this ink can be collected, however little it is
    } else {
        SetStorage(IsOwer() ? entry->stored : 0);
    }
    m_status = Active;
    if (!GetNode()) show(m_plot->ImgId2, reachLook());
    if (m_selected) offersChanged();
}

void SandTableField::SyncSandTableEvent(const MSG_RESP_SANDTABLEVENT_TEMP* entry) {
    if (entry && *entry == m_entry && (GetNode() || m_reshow > 0)) return;
    if (!entry || entry->state == entry->Over) return clearMeeting();
    const int before = findLook();
    m_entry = *entry;
    if (m_mark != NoMark || findLook() != before) {
        SyncAdvancedEvent(NoMark);
        removeNode();
    }
    // The new find appears after the reward for the last one was shown.
    constexpr float seconds = 2;
    showFindAfterRewards(seconds);
}

void SandTableField::SyncSandTableEctype(const MSG_RESP_SANDTABLEVENT_TEMP* entry) {
    if (entry && *entry == m_entry && GetNode()) return;
    if (!entry || entry->state == entry->Over) return clearMeeting();
    if (m_mark != NoMark || m_entry.id != entry->id) {
        SyncAdvancedEvent(NoMark);
        removeNode();
        m_head = 0;
    }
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
    if (!GetNode()) show(m_plot->ImgId2, reachLook());
}

void SandTableField::SyncAdvancedEvent(Mark mark) {
    const bool isUnchanged = m_mark == mark && (mark == NoMark || GetNode());
    const bool isTaken = mark != NoMark && IsActive();
    if (isUnchanged || isTaken) return;
    m_mark = mark;
    if (!IsActive()) removeNode();
    if (mark != NoMark) showMark();
    if (m_selected) offersChanged();
}

void SandTableField::showMark() {
    if (!map()) return;
    constexpr int statusOfMarks = 1;
    map()->AddBuilding({.block = cell(),
                        .node = m_mark == Chest ? ChestNode : SurpriseNode,
                        .status = statusOfMarks,
                        .record = this},
                       PuzzleScene::Animated);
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

// Also works while another map is shown, for example when the player has left for a battle.
void SandTableField::removeNode() {
    stopShining();
    if (PuzzleScene* scene = findScene()) scene->RemoveBuilding(this);
}

// Removes a find or guards. A mark that is shown in their place stays.
void SandTableField::clearMeeting() {
    clear(Empty);
    if (m_mark == NoMark) removeNode();
}

void SandTableField::clear(Status status) {
    if (m_selected) {
        contentRemoved();
        for (const char* screen : {"STL_EventInfoFrame", "SandTableMonsterFrame"})
            Screens::close(screen, false);
    }
    ClearSelected();
    m_status = status;
    m_entry = {};
    m_head = m_whole = 0;
    m_remaining = m_reshow = 0;
    m_grows = false;
}

int SandTableField::findLook() const {
    enum { Plain = 1, WithSilverLock = 2, WithCopperLock = 3 };
    switch (event() ? event()->Condition_Item : 0) {
        case CopperKey: return WithCopperLock;
        case SilverKey: return WithSilverLock;
        default: return Plain;
    }
}

// --- The picture of the field

void SandTableField::SetCanReach(bool reachable) {
    if (std::exchange(m_reachable, reachable) == reachable || !map()) return;
    map()->SetPuzzleStatus(cell(), !reachable);
    if (GetNode() && GetType() != Monster && GetType() != Event) map()->SetBuildingStatus(this, reachLook());
}

void SandTableField::SetSelected() {
    static constexpr struct {
        Kind kind;
        uint16_t sound;
    } sounds[] = {{Resource, 168}, {Event, 171}, {Shared, 150}};
    for (const auto& [kind, sound] : sounds)
        if (IsActive() && GetType() == kind) AudioManager::Instance()->PlayEffect(sound);
    if (!std::exchange(m_selected, true)) changeLook();
}

void SandTableField::ClearSelected() {
    if (std::exchange(m_selected, false)) changeLook();
}

// Changes the picture of fields that look different while they are selected. The picture of a selected find
// also shows whether the player lacks its key.
void SandTableField::changeLook() {
    if (!m_plot || !m_plot->ImgId3 || !IsActive() || !m_reachable || !GetNode() || !map()) return;
    if (GetType() != Event && GetType() != Shared && !IsFunc()) return;
    int status = m_selected ? 1 : 0;
    if (GetType() == Event) {
        constexpr int locked = 9;  // is added to the status while the player lacks the key
        const bool hasKey =
            event() && CItemMgr::Instance()->GetItemNumByID(uint16_t(event()->Condition_Item));
        status = findLook() + (m_selected && !hasKey ? locked : 0);
    }
    removeNode();
    map()->AddBuilding({.block = cell(),
                        .node = m_selected ? m_plot->ImgId3 : m_plot->ImgId2,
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

// --- Time

void SandTableField::showFindAfterRewards(float pause) {
    if (Screens::isShown("GetRewardFrame"))
        m_reshow = pause;
    else if (!GetNode())
        show(m_plot->ImgId2, findLook());
}

void SandTableField::showNextFind(float seconds) {
    if (m_reshow <= 0) return;
    m_reshow -= seconds;
    if (m_reshow > 0) return;
    constexpr float again = 0.5f;
    showFindAfterRewards(again);
}

void SandTableField::Update(float seconds) {
    showNextFind(seconds);
    if (!GivesInk()) return;
    produce(seconds);
    countTime(seconds);
    UpdateBubble();
    UpdateProgress();
}
