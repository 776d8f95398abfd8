#include "Classes/UI/Camp/CampDungeonTeamFrame.h"

#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Camp/CampTeams.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Camp/CampDungeonFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr size_t Most = 10;  // heroes in a group
constexpr engine::Color3 White{255, 255, 255}, Pale{219, 215, 178};
enum : uint32_t { TextTeam = 122025 };

std::string button(int team) { return formatText("TeamSetCanvas.CanvasNum%d", team + 1); }

}  // namespace

void CampDungeonTeamFrame::_initUI() {
    FormBase::_initUI();
    auto* slots = get<D_ListBox>("CanvasPage_Hero.CanvsTop.SelectedListBox");
    m_picker.attach(this,
                    {.list = "CanvasPage_Hero.CanvsBottom.HeroListBox", .filter = "FilterCanvs.FilterBtn"},
                    HeroPicker::slotsOf(slots, int(Most)), {.limit = Most});
    m_picker.onChanged([this] { showTeam(); });
    for (int team = 0; team < CampTeams::Groups; ++team)
        onClick(button(team), [this, team] {
            if (team != m_team) keep(), choose(team);
        });
}

void CampDungeonTeamFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::WhoComesAlong));
    for (int team = 0; team < CampTeams::Groups; ++team)
        setText(button(team) + ".Label", formatText(GetTextInfo(TextTeam), team + 1));
}

void CampDungeonTeamFrame::_initData() {
    FormBase::_initData();
    const int saved = UserLocalData::Instance()->GetIndex(LocalCampDungeon);
    m_picker.open({});
    choose(saved >= 0 && saved < CampTeams::Groups ? saved : 0);
}

void CampDungeonTeamFrame::choose(int team) {
    m_team = team;
    UserLocalData::Instance()->SetIndex(LocalCampDungeon, team);
    auto& groups = UserLocalData::Instance()->heroGroups(LocalCampDungeon);
    groups.resize(CampTeams::Groups);
    m_picker.set(groups[size_t(team)]);
    for (int i = 0; i < CampTeams::Groups; ++i) {
        show(button(i) + ".ImgSelect", i == team);
        show(button(i) + ".ImgNormal", i != team);
        get<D_Label>(button(i) + ".Label")->SetColor(i == team ? White : Pale);
    }
    showTeam();
}

// Stores the line-up, if it was changed.
void CampDungeonTeamFrame::keep() {
    auto& groups = UserLocalData::Instance()->heroGroups(LocalCampDungeon);
    // Another player may have logged in while the window was closing.
    if (!m_picker.isChanged() || size_t(m_team) >= groups.size()) return;
    groups[size_t(m_team)] = m_picker.chosen();
    UserLocalData::Instance()->SetChanged(LocalCampDungeon);
    m_picker.keep();
}

void CampDungeonTeamFrame::showTeam() {
    const std::string top = "CanvasPage_Hero.CanvsTop.", right = top + "CanvasRight.";
    setText(top + "NumLabel",
            nameAndCount(GetTextInfo(Texts::ChooseHeroes), int64_t(m_picker.chosen().size()), Most));
    const ProtectorData guardian = GameInstanceManager::GetProtectorData(m_picker.heroes());
    const T_HeroCamp* camp = heroCampTables().GetHeroCampInfo(uint16_t(guardian.race));
    get<D_Image>(right + "CanvasProtector.ImgBkg")->SetGray(!guardian);
    show(right + "CanvasProtector.Info", bool(guardian));
    if (!guardian || !camp) return;
    setPicture(right + "CanvasProtector.Info.Img", camp->Icon_s);
    setText(right + "CanvasProtector.Info.Num", levelTextApart(guardian.level));
}

void CampDungeonTeamFrame::_doClose() {
    FormBase::_doClose();
    keep();
    UserLocalData::Instance()->FlushData(LocalCampDungeon);
    CampDungeonFrame::Instance()->RefreshHeroTeamNum();
}
