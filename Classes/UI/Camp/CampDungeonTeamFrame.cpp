/*
 * Lets the player fill his groups of heroes and pick the one that fights. One picker serves the
 * groups in turn: `choose` loads a group from the local data into it, and `storeGroup` writes it
 * back before another group is loaded and when the window closes. The index of the chosen group is
 * set as soon as its button is tapped, and `_doClose` flushes the index and the heroes together.
 */
#include "Classes/UI/Camp/CampDungeonTeamFrame.h"

#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Camp/CampTeams.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Camp/CampDungeonFrame.h"
#include "Classes/UI/Camp/CampLook.h"
#include "Classes/UI/GuildBoss/ProtectorSign.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

namespace {

constexpr int Most = int(CampTeams::MostInGroup);
constexpr uint32_t TextGroup = 122025;
const std::string Page = "CanvasPage_Hero.", Top = Page + "CanvsTop.";

UserLocalData& saved() { return *UserLocalData::Instance(); }

}  // namespace

void CampDungeonTeamFrame::_initUI() {
    FormBase::_initUI();
    m_picker.attach(this, {.list = Page + "CanvsBottom.HeroListBox", .filter = "FilterCanvs.FilterBtn"},
                    HeroPicker::slotsOf(get<D_ListBox>(Top + "SelectedListBox"), Most),
                    {.limit = CampTeams::MostInGroup});
    m_picker.onChanged([this] { showGroup(); });
    for (int group = 0; group < CampTeams::Groups; ++group)
        onClick(groupButton(group), [this, group] {
            if (group == m_group) return;
            // Must come before `choose`, which changes `m_group` and refills the picker: the
            // heroes just picked would otherwise be lost.
            storeGroup();
            choose(group);
        });
}

void CampDungeonTeamFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::WhoComesAlong));
    for (int group = 0; group < CampTeams::Groups; ++group)
        setText(groupButton(group) + ".Label", engine::formatText(GetTextInfo(TextGroup), group + 1));
}

void CampDungeonTeamFrame::_initData() {
    FormBase::_initData();
    m_picker.open({});
    const int selected = saved().GetIndex(LocalCampDungeon);
    // The stored index is checked because `choose` uses it to pick an element of the groups. One
    // out of range, such as -1 or 3 with three groups, gives the first group.
    choose(selected >= 0 && selected < CampTeams::Groups ? selected : 0);
}

void CampDungeonTeamFrame::choose(int group) {
    m_group = group;
    saved().SetIndex(LocalCampDungeon, group);
    auto& groups = saved().heroGroups(LocalCampDungeon);
    // Groups missing from the stored data are added empty, so that the index below is valid.
    groups.resize(CampTeams::Groups);
    m_picker.set(groups[size_t(group)]);
    for (int i = 0; i < CampTeams::Groups; ++i)
        markGroupButton(get<D_Canvas>(groupButton(i)), "Label", i == group);
    showGroup();
}

void CampDungeonTeamFrame::storeGroup() {
    auto& groups = saved().heroGroups(LocalCampDungeon);
    // Another player may have logged in while the window was closing.
    if (!m_picker.isChanged() || size_t(m_group) >= groups.size()) return;
    groups[size_t(m_group)] = m_picker.chosen();
    saved().SetChanged(LocalCampDungeon);
    m_picker.keep();
}

void CampDungeonTeamFrame::showGroup() {
    setText(Top + "NumLabel",
            nameAndCount(GetTextInfo(Texts::ChooseHeroes), int64_t(m_picker.chosen().size()), Most));
    showProtector(get<D_Canvas>(Top + "CanvasRight.CanvasProtector"), m_picker.heroes());
}

void CampDungeonTeamFrame::_doClose() {
    FormBase::_doClose();
    storeGroup();
    // Flushed even if no hero was changed, since `choose` may have stored another index.
    saved().FlushData(LocalCampDungeon);
    CampDungeonFrame::Instance()->RefreshHeroTeamNum();
}
