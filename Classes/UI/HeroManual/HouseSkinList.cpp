#include "Classes/UI/HeroManual/HouseSkinList.h"

#include "Classes/Data/Buildings.h"
#include "Classes/Data/HomeTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/Skills.h"
#include "Classes/Data/TalentSkill.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/HeroCosts.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Town/BuildUpgradeFrame.h"
#include "Classes/UI/Town/BuildingViews.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int ChooseEffect = 91;
enum : uint32_t {
    TextTalent = 9603,
    TextTogether = 9611,
    TextChoose = 9612,
    TextNeeds = 9616,
    TextSum = 9618,
    TextNextAt = 9619,
    TextAtTop = 9620,
    TextUse = 215
};

const BuildingSkins& owned() { return GetMainPlayer()->buildingSkins; }
BuildSkinSide chosenSide() {
    return owned().chosenTalent() ? BuildSkinSide(owned().chosenSide()) : FirstTalent;
}

const T_SkillInfo* skillOf(const T_BuildSkinTalenInfo& talents, BuildSkinSide side) {
    return skillOfTalent(uint16_t(side == SecondTalent ? talents.Talen2 : talents.Talen1));
}
const std::string& iconOf(const T_BuildSkinTalenInfo& talents, BuildSkinSide side) {
    return side == SecondTalent ? talents.Talan2_Icon : talents.Talan1_Icon;
}
const char* cellOf(BuildSkinSide side) { return side == SecondTalent ? "Canvs_2" : "Canvs_1"; }

}  // namespace

void HouseSkinList::attach(FormBase* frame, const char* canvas) {
    m_frame = frame;
    m_canvas = frame->get<D_Canvas>(canvas);
    m_list = m_canvas->Find<D_ListBox>("BuildSkinListBox");
    m_choice = m_canvas->Find<D_Canvas>("SkillSelCanvs");
    onTap(m_canvas->Find("SkillCanvs"), frame, [this] {
        if (talents()) _buildSkinSkillSelect(chosenSide());
    });
    onTap(m_choice->Find("CloseImg"), frame, [this] { m_choice->setVisible(false); });
    onTap(m_choice->Find("SelectBtn"), frame, [this] {
        if (talents()) RequestBuildSkinSelect(talents()->TypeMark, m_side);
    });
    for (BuildSkinSide side : {FirstTalent, SecondTalent})
        onTap(m_choice->Find(cellOf(side)), frame, [this, side] { _buildSkinSkillSelect(side); });
    hide();
}

void HouseSkinList::setText() { m_choice->SetText("SelectBtn.Label", TextUse); }

void HouseSkinList::show() {
    m_canvas->setVisible(true);
    m_choice->setVisible(false);
    refresh();
}

void HouseSkinList::hide() {
    m_canvas->setVisible(false);
    m_glow.stop();
}

void HouseSkinList::refresh() {
    if (!m_canvas->isVisible()) return;
    m_skins = houseSkins();
    buildInPlace(m_list, int(m_skins.size()));
    for (int i = 0; i < m_list->Count(); ++i)
        showSkin(m_list->Data(i)->Find<D_Canvas>("ItemCanvas"), m_skins[size_t(i)]);
    _updateMainBuildSkinSkill();
    if (m_choice->isVisible()) _buildSkinSkillSelect(m_side);
}

void HouseSkinList::showSkin(D_Canvas* card, const UI_BuildSkinInfo& info) {
    const T_BuildSkinInfo& skin = *info.skin;
    card->RemoveAllEvent();
    onTap(card, m_frame, [&skin] { BuildUpgradeFrame::Instance()->ShowByBuildSkinInfo(skin); });
    card->SetText("NameCanvs.Label", uint32_t(skin.building->NameId));
    card->Show("LvlCanvs", info.owned);
    card->SetText("LvlCanvs.Num", levelOfText(info.owned ? info.owned->Lv : 0, int64_t(skin.levels.size())));
    constexpr int buildingLevel = 1;
    showBuildingPicture(card->Find("CanvasImage"), skin.building->Id, info.pictureLevel(buildingLevel));
    card->SetText("BottomCanvs.Label", uint32_t(skin.type->TypeText));
    const int held = CItemMgr::Instance()->GetItemNumByID(uint16_t(skin.ChangeRes.id));
    card->SetText("BottomCanvs.NumLabel", formatText("%d/%d", held, skin.ChangeRes.amount));
    card->Show("BottomCanvs.NumLabel", !info.owned);
    card->Show("BottomCanvs.StatusLabel", info.owned);
    card->SetText("BottomCanvs.StatusLabel", Texts::Yours);
    card->Show("BottomCanvs.ExchangeCanvs", !info.owned);
    card->SetText("BottomCanvs.ExchangeCanvs.Label", Texts::Swap);
    card->Enable("BottomCanvs.ExchangeCanvs", held >= skin.ChangeRes.amount);
    D_Control* button = card->Find("BottomCanvs.ExchangeCanvs");
    button->RemoveAllEvent();
    onTap(button, m_frame, [this, info] { exchange(info); });
}

void HouseSkinList::exchange(const UI_BuildSkinInfo& info) {
    if (info.owned || !isCostMet(info.skin->ChangeRes)) return say(Texts::NothingPaysForIt);
    AlertFrame::Instance()->Show(AlertSkinWithoutHouse, {info.skin->SkinId}, m_frame);
}

// --- The talents, which the player unlocks when the levels of his skins add up to enough

const T_BuildSkinTalenInfo* HouseSkinList::talents() const {
    return owned().talents().empty() ? nullptr : owned().talents().front();
}

void HouseSkinList::_updateMainBuildSkinSkill() {
    m_glow.stop();
    if (m_skins.empty()) return;
    const T_BuildSkinTypeInfo& type = *m_skins.front().skin->type;
    const int sum = owned().GetBuildSkinSumLvl(type.TypeMark);
    m_canvas->SetText("TotalLabel", formatText(GetTextInfo(TextSum), sum, type.rows));
    const T_BuildSkinTalenInfo* unlocked = talents();
    m_canvas->Show("SkillCanvs", unlocked);
    m_canvas->Show("TipLabel", !unlocked);
    if (!unlocked) {
        const T_BuildSkinTalenInfo* first = homeTables().GetBuildSkinTalenInfoByLvl(type.TypeMark, 1);
        return m_canvas->SetText("TipLabel",
                                 first ? formatText(GetTextInfo(TextNeeds), first->SumLv, sum) : "");
    }
    const bool hasChosen = owned().chosenTalent();
    const T_SkillInfo* skill = hasChosen ? skillOf(*unlocked, chosenSide()) : nullptr;
    m_canvas->SetText("SkillCanvs.Caption", hasChosen ? TextTalent : TextChoose);
    m_canvas->SetPicture("SkillCanvs.Img",
                         hasChosen ? iconOf(*unlocked, chosenSide()) : "ui/res/hero/totem_skill_null.png");
    m_canvas->SetText("SkillCanvs.Label", skill ? levelText(skill->Lvl) : "");
    if (!hasChosen) m_glow.add(ChooseEffect, m_canvas->Find("SkillCanvs.Img"));
}

void HouseSkinList::_buildSkinSkillSelect(BuildSkinSide side) {
    const T_BuildSkinTalenInfo* unlocked = talents();
    if (!unlocked) return;
    m_side = side;
    m_choice->setVisible(true);
    const int sum = owned().GetBuildSkinSumLvl(unlocked->TypeMark);
    // The next row of the table may belong to another set of skins, whose levels begin at 1 again.
    const T_BuildSkinTalenInfo* next =
        homeTables().GetBuildSkinTalenInfoByLvl(unlocked->TypeMark, unlocked->SkillLv + 1);
    const bool hasNext = next && next->SkillLv > unlocked->SkillLv;
    const T_BuildSkinTypeInfo* type = homeTables().GetBuildSkinTypeInfo(unlocked->TypeMark);
    m_choice->SetText("SumLvlLabel",
                      hasNext ? formatText(GetTextInfo(TextNextAt), next->SumLv) : GetTextInfo(TextAtTop));
    m_choice->SetText("NameLabel", type ? GetTextInfo(uint32_t(type->TypeText)) : "");
    m_choice->SetText("SumLabel", formatText(GetTextInfo(TextTogether), sum));
    for (BuildSkinSide each : {FirstTalent, SecondTalent}) {
        const std::string cell = cellOf(each);
        const T_SkillInfo* skill = skillOf(*unlocked, each);
        m_choice->Show(cell, skill);
        m_choice->SetPicture(cell + ".Img", iconOf(*unlocked, each));
        m_choice->SetText(cell + ".Label", skill ? levelText(skill->Lvl) : "");
        m_choice->Show(cell + ".Bkg_s", each == side);
    }
    const T_SkillInfo* skill = skillOf(*unlocked, side);
    m_choice->SetText("SkillNameLabel", skill ? uint32_t(skill->NameId) : 0);
    m_choice->SetText("ContentLabel", skill ? uint32_t(skill->TextId) : 0);
    m_choice->Show("SelectBtn", !owned().chosenTalent() || chosenSide() != side);
}
