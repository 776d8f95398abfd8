#include "Classes/UI/SandTable/SandTableMonsterFrame.h"

#include "Classes/Data/TextTables.h"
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
constexpr int Places = 9;

}  // namespace

void SandTableMonsterFrame::ShowFor(const ScreenTarget& target) {
    const SandTableField* field = GetPuzzlePlayer()->GetField(target.id);
    if (!field || !field->IsActive() || !field->GetMonsterHeamId()) return;
    m_team = field->GetMonsterHeamId();
    Show();
}

void SandTableMonsterFrame::_initUI() {
    FormBase::_initUI();
    constexpr float size = 1.3f;
    get("HeroTeamCanvas")->setScale(size);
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
    for (int place = 0; place < Places; ++place) {
        const ST_MONSTER guard = size_t(place) < guards.size() ? guards[size_t(place)] : ST_MONSTER();
        showGuard(get<D_Canvas>(formatText("HeroTeamCanvas.CellCanvas.Cell%d", place)), guard.hero,
                  guard.level);
    }
    auto* price = get<D_Label>("BtnCanvas.BtnAttack.CostCanvas.NumLabel");
    price->SetText(std::to_string(cost()));
    price->SetColor(GetPuzzlePlayer()->stamina < cost() ? Red : White);
}

void SandTableMonsterFrame::attack() {
    if (!SandTableBattles::hasLineup()) return;
    const int lineup = CHeroTeamMgr::Instance()->GetEnableHeroTeamId();
    Close();
    if (GetPuzzlePlayer()->stamina < cost()) return GetPuzzlePlayer()->BuySp();
    SandTableBattles::AttackSandTableMonster(lineup);
}
