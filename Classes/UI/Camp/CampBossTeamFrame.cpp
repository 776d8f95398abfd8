#include "Classes/UI/Camp/CampBossTeamFrame.h"

#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Camp/CampTeams.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/GuildBoss/ProtectorSign.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

constexpr int Most = int(CampTeams::MostForBoss);
const std::string Page = "CanvasPage_Hero.", Right = Page + "CanvsTop.CanvasRight.";

}  // namespace

void CampBossTeamFrame::_initUI() {
    FormBase::_initUI();
    m_picker.attach(this,
                    {.list = Page + "CanvsBottom.HeroListBox", .filter = Page + "FilterCanvs.FilterBtn"},
                    HeroPicker::slotsOf(get<D_ListBox>(Page + "CanvsTop.SelectedListBox"), Most),
                    {.limit = CampTeams::MostForBoss, .offered = CampTeams::mayFaceBoss});
    m_picker.onChanged([this] { showTeam(); });
    onClick("BackImg", [] { Screens::show("CampBossFrame"); });
}

void CampBossTeamFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::WhoComesAlong));
}

void CampBossTeamFrame::_initData() {
    FormBase::_initData();
    m_picker.open(CampTeams::forBoss());
    showTeam();
}

void CampBossTeamFrame::showTeam() {
    setText(Right + "NumLabel",
            nameAndCount(GetTextInfo(Texts::ChooseHeroes), int64_t(m_picker.chosen().size()), Most));
    showProtector(get<D_Canvas>(Right + "CanvasProtector"), m_picker.heroes());
}

void CampBossTeamFrame::_doClose() {
    m_picker.save(LocalCampBoss);
    FormBase::_doClose();
}
