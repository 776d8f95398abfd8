#include "Classes/UI/SandTable/SandTableMonsterFrame.h"

#include "Classes/Data/StaticDB_ST.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/SandTable/SandTableBattles.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/SandTable/GuardCell.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextGuards = 993201 };

}  // namespace

void SandTableMonsterFrame::ShowFor(const ScreenTarget& target) {
    const SandTableField* field = GetPuzzlePlayer()->GetField(target.id);
    if (!field || !field->IsActive() || !field->GetMonsterHeamId()) return;
    m_team = field->GetMonsterHeamId();
    Show();
}

void SandTableMonsterFrame::_initUI() {
    FormBase::_initUI();
    constexpr float lineupScale = 1.3f;
    get("HeroTeamCanvas")->setScale(lineupScale);
    onClick("BtnCanvas.BtnAttack", [this] { attack(); });
    onClick("BtnCanvas.BtnCancel", [this] { Close(); });
}

void SandTableMonsterFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextGuards));
    setText("BtnCanvas.BtnAttack.Label", Texts::Attack);
    setText("BtnCanvas.BtnCancel.Label", Texts::Leave);
}

int SandTableMonsterFrame::cost() const { return StaticDB_ST::Instance()->GetKillSTMosterSPCost(m_team); }

void SandTableMonsterFrame::_initData() {
    FormBase::_initData();
    StaticDB_ST::Team guards;
    StaticDB_ST::Instance()->GetSTMonsterTeam(m_team, guards);
    for (size_t slot = 0; slot < guards.size(); ++slot)
        showGuard(get<D_Canvas>(formatText("HeroTeamCanvas.CellCanvas.Cell%d", int(slot))), guards[slot].hero,
                  guards[slot].level);
    auto* price = get<D_Label>("BtnCanvas.BtnAttack.CostCanvas.NumLabel");
    price->SetText(std::to_string(cost()));
    price->SetColor(enoughColor(GetPuzzlePlayer()->stamina >= cost()));
}

void SandTableMonsterFrame::attack() {
    if (!SandTableBattles::hasLineup()) return;
    const int lineup = CHeroTeamMgr::Instance()->GetEnableHeroTeamId();
    Close();
    if (GetPuzzlePlayer()->stamina < cost()) return GetPuzzlePlayer()->BuySp();
    SandTableBattles::AttackSandTableMonster(lineup);
}
