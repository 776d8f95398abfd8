// Fields of the sand table that give ink: how they produce, how they are upgraded, and the bubble and the bar
// above them.
#include <cmath>

#include "Classes/Data/ShortTexts.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/PuzzleScene.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/Widgets/D_Canvas.h"

namespace {

constexpr uint16_t GrownSound = 151;
constexpr double GivesEvery = 5;     // seconds after which a field gives ink
constexpr double Worthwhile = 0.05;  // a field shows its bubble from this part of its capacity on
// The next field is drawn directly above this one. So bubbles and bars are placed lower, over their own
// field.
constexpr float BubbleOnField = -130, BarOnField = -180;

}  // namespace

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
    if (!m_level || !m_level->Resource_Productivity) return;
    if (GetType() == Shared && !IsOwer()) return;  // the game counts only the player's own ink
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
    m_worked = m_stored < full ? left : 0;  // `store` has set `m_worked` to 0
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
    m_whole = m_level->UpTime;
    m_remaining = float(m_whole);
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
    // The time of an upgrade is counted down to 0. The time of a protection is negative, and is counted up to
    // 0.
    m_remaining =
        m_remaining > 0 ? std::max(m_remaining - seconds, 0.f) : std::min(m_remaining + seconds, 0.f);
    if (m_remaining != 0) return;
    m_whole = 0;
    if (m_grows) endWork();
}

// --- The bubble and the bar above the field

void SandTableField::UpdateBubble() {
    if (!GetNode() || !map() || !GivesInk()) return;
    const bool hasRoom = GetMainPlayer()->GetBlueEssence() < SandTableRules::MostInk;
    if (!m_ready || !hasRoom || !IsActive()) return NodeTips::hide(GetNode(), Tip::Gather);
    // The bubble's tag is the cell, by which a tap finds the field.
    NodeTips::showBubble(GetNode(), Tip::Gather, {"ui/res/blueCrystal.png"}, cell(),
                         engine::bind(GetPuzzlePlayer(), [](D_Control* bubble) {
                             PuzzlePlayer* player = GetPuzzlePlayer();
                             if (SandTableField* field = player->GetField(bubble->getTag()))
                                 player->GainResource(field, PuzzlePlayer::OnlyWorthwhile);
                         }));
    NodeTips::find(GetNode(), Tip::Gather)
        ->setPositionY(GetNode()->GetTipPoint().y + BubbleOnField / GetNode()->getScale());
    NodeTips::hide(GetNode(), Tip::Progress);
}

void SandTableField::UpdateProgress() {
    if (!GetNode() || !map() || !GivesInk()) return;
    const engine::Node* bubble = NodeTips::find(GetNode(), Tip::Gather);
    const bool hasBubble = bubble && bubble->isVisible();
    const bool isOfOthers = GetType() == Shared && m_owner > 0 && !IsOwer();
    const bool hasSign = isOfOthers && m_remaining <= 0;  // whether the field can be attacked
    if (hasBubble || (!m_whole && !hasSign)) return NodeTips::hide(GetNode(), Tip::Progress);
    const int left = int(std::lround(std::abs(m_remaining)));
    NodeTips::Bar bar{.value = m_whole - left, .whole = m_whole};
    if (m_whole) bar.text = left < 1 ? secondsText(0) : timeLeftText(left);
    if (hasSign) bar.sign = m_remaining < 0 ? "ui/res/flame_defend.png" : "ui/res/flame_grab.png";
    NodeTips::showBar(GetNode(), Tip::Progress, bar);
    if (!m_whole) return;
    constexpr float height = 24;
    auto* tip = static_cast<D_Canvas*>(NodeTips::find(GetNode(), Tip::Progress));
    for (auto [part, above] : {std::pair("Progress", 0.f), {"Time", height}, {"Sign", 0.f}})
        if (D_Control* control = tip->GetControl(part)) control->setPositionY(BarOnField + above);
}
