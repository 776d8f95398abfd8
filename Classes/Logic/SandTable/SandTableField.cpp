#include "Classes/Logic/SandTable/SandTableField.h"

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/scene/PuzzleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Platform/AudioManager.h"
#include "Classes/UI/Base/Screens.h"

namespace {

constexpr int OwnField = 20312;  // its look
constexpr uint16_t ResourceSound = 168, EventSound = 171, SharedSound = 150;

PuzzleScene* map() { return SceneManager::GetInstance()->FindScene<PuzzleScene>(SceneKind::SandTable); }

}  // namespace

SandTableField::SandTableField(int cell)
    : GameObject(E_GameObjectType(7)), m_plot(StaticDB_ST::Instance()->GetSTLPlotInfo(cell)) {
    SetBaseID(uint16_t(cell));
    if (GetType() == Origin) m_status = Active;
}

// --- What is there

void SandTableField::SyncSandTableBuild(const MSG_RESP_SANDTABLEBUILDINFO_TEMP* entry) {
    if (!entry) return clear(Empty);
    const int before = std::exchange(m_level, entry->level);
    if (!GetNode()) return show(OwnField, !m_reachable, m_level);
    if (before == m_level || !map()) return;
    map()->SetBuildingLevel(this, m_level);
    map()->PlayUpdateAction(cell());
}

void SandTableField::SyncSandTablePvpField(const MSG_RESP_SANDTABLEPVPFIELD_TEMP* entry) {
    if (!entry) return clear(Empty);
    if (!GetNode() && m_plot) show(m_plot->ImgId2, !m_reachable);
}

void SandTableField::SyncSandTableEvent(const MSG_RESP_SANDTABLEVENT_TEMP* entry) {
    if (!entry || entry->state == entry->Over) return clear(Empty);
    const int before = eventLook();
    m_entry = *entry;
    if (GetNode() && eventLook() == before) return;
    if (map()) map()->RemoveBuilding(this);
    if (m_plot) show(m_plot->ImgId2, eventLook());
}

void SandTableField::SyncSandTableEctype(const MSG_RESP_SANDTABLEVENT_TEMP* entry) {
    if (!entry || entry->state == entry->Over) return clear(Empty);
    if (std::exchange(m_entry, *entry).id != entry->id || !m_head)
        m_head = StaticDB_ST::Instance()->GetSTMonsterTeamHead(entry->id);
    if (GetNode() || !map()) return;
    INode* leader = m_head ? ActionPlayer::GetInstance()->GetHeroNodeByHeroBaseId(m_head, false) : nullptr;
    if (!leader) return clear(Empty);
    map()->AddBuilding({.block = cell(), .status = ActionStand, .record = this}, true, leader);
    m_status = Active;
}

void SandTableField::SyncSandTableFunc() {
    if (!GetNode() && m_plot) show(m_plot->ImgId2, !m_reachable);
}

void SandTableField::show(int node, int status, int level) {
    if (!map()) return;
    map()->AddBuilding({.block = cell(), .node = node, .status = status, .record = this, .level = level},
                       true);
    m_status = Active;
}

void SandTableField::clear(Status status) {
    ClearSelected();
    m_status = status;
    m_entry = {};
    m_head = m_level = 0;
    if (map()) map()->RemoveBuilding(this);
}

// By what it takes to open it.
int SandTableField::eventLook() const {
    constexpr int gold = 71, silver = 72;
    const T_STL_Event* event = StaticDB::Instance()->GetSTLEvent(m_entry.id);
    const int key = event ? event->Condition_Item : 0;
    return key == gold ? 3 : key == silver ? 2 : 1;
}

// --- How it looks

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
    if (std::exchange(m_selected, true) || !GetNode()) return;
    GetNode()->RunFlashing();
}

void SandTableField::ClearSelected() {
    if (std::exchange(m_selected, false) && GetNode()) GetNode()->StopFlashing();
}

void SandTableField::OnArrived() {
    SetSelected();
    if (!IsActive()) return;
    if (GetType() == Event) Screens::show("STAlertFrame", {.kind = m_entry.id});
    if (GetType() == Monster) Screens::show("SandTableMonsterFrame", {.kind = m_entry.id});
}

void SandTableField::OnExit() {
    clear(GetType() == Origin ? Active : Unknown);
    m_reachable = false;
}
