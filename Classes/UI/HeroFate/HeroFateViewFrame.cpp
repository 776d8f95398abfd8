#include "Classes/UI/HeroFate/HeroFateViewFrame.h"

#include <algorithm>
#include <tuple>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroHandleFrame.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/UI/SoulArms/SoulArmsInfoFrame.h"
#include "Classes/UI/SoulArms/SoulArmsSkillFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t {
    TextLevel = 31766,
    TextTitle = 123008,
    TextNobody = 123084,
    TextTip = 123087,
    TextTalent = 123090,
    TextVerses = 123091,
    TextRefining = 123092,
    TextHeirloom = 123093,
    TextHeirloomSkill = 123094,
    TextSkill = 123095,
    TextSum = 123096
};

// Sources of points, in the order of the list.
struct Source {
    HFCalcType type;
    uint32_t name;
};
constexpr Source sources[] = {{FateOfLevel, TextLevel},       {FateOfSkill, TextSkill},
                              {FateOfTalent, TextTalent},     {FateOfVerse, TextVerses},
                              {FateOfSoulArms, TextHeirloom}, {FateOfSoulArmsSkill, TextHeirloomSkill},
                              {FateOfRefining, TextRefining}};
static_assert(std::size(sources) == FateTypes - 1);  // all but `FateOfBase`, which a hero has anyway

// Whether the hero can have points of this kind.
bool isOffered(const Hero& hero, HFCalcType type) {
    const SoulArmsInfoNode* worn = hero.GetSoulArms();
    switch (type) {
        case FateOfBase:
        case FateOfLevel:
        case FateOfSkill:
        case FateOfTalent:
        case FateOfVerse: return true;
        case FateOfSoulArms:
            return worn || Player_SoulArms::Instance()->GetUsableSoulArmsWithHero(hero.GetHeroInfo()->Mark);
        case FateOfRefining:
        case FateOfSoulArmsSkill: return worn && worn->advanced;
        case FateTypes: break;
    }
    return false;
}

}  // namespace

void HeroFateViewFrame::Show(uint8_t map, uint16_t mark, BaseFrame* caller) {
    const auto* families = heroFateTables().GetHeroFateByMap(map);
    if (!families || families->empty() || (mark && !families->contains(mark))) return;
    m_map = map;
    m_mark = mark;
    m_caller = caller;
    FormBase::Show();
}

void HeroFateViewFrame::_initUI() {
    FormBase::_initUI();
    onClick("BackImg", [this] { closeToCaller(); });
}

void HeroFateViewFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("CanvasMain.NotHaveLabel", TextNobody);
    setText("CanvasMain.TipInfoCanvs.TipLabel", TextTip);
}

void HeroFateViewFrame::_initData() {
    FormBase::_initData();
    show("BackImg", m_caller);
    const T_HeroFateInfo* first =
        heroFateTables().GetHeroFateInfo(Player_HeroFate::Instance()->firstFamily());
    if (!m_map && first) m_map = first->Map;
    Refresh();
}

void HeroFateViewFrame::Refresh() {
    if (!IsShow() || !m_map) return;
    initListData();
    updateHeroList();
    updateAttrList();
}

void HeroFateViewFrame::initListData() {
    Player_HeroFate* fates = Player_HeroFate::Instance();
    m_entries.clear();
    for (uint16_t mark : Player_HeroFate::familiesOf(m_map)) m_entries.push_back({.mark = mark});
    // Fates with more points are listed first, and families that the player hasn't met last. Among equal
    // ones, the family with the higher number is first.
    const auto orderOf = [&](const HeroFateView_UIData& entry) {
        const SingleHeroFateInfo* fate = fates->GetSingleHeroFateInfo(entry.mark);
        const bool notMet = !fate;
        return std::tuple(notMet, fate ? -int(fate->value) : 0, -int(entry.mark));
    };
    std::sort(m_entries.begin(), m_entries.end(),
              [&](const auto& a, const auto& b) { return orderOf(a) < orderOf(b); });
    for (HeroFateView_UIData& entry : m_entries)
        for (auto [id, hero] : ownHeroes()) {
            if (!hero->GetHeroInfo() || hero->GetHeroInfo()->Mark != entry.mark) continue;
            const int32_t score = fates->CalcHeroFate(hero);
            if (score < entry.score) continue;
            entry.hero = id;
            entry.score = score;
        }
    if (!m_mark) m_mark = m_entries.front().mark;
}

const HeroFateViewFrame::HeroFateView_UIData* HeroFateViewFrame::entry() const {
    for (const HeroFateView_UIData& entry : m_entries)
        if (entry.mark == m_mark) return &entry;
    return nullptr;
}

void HeroFateViewFrame::updateHeroList() {
    auto* list = get<D_ListBox>("CanvasMain.HeroListBox");
    buildInPlace(list, int(m_entries.size()));
    for (int i = 0; i < list->Count(); ++i) {
        const HeroFateView_UIData entry = m_entries[size_t(i)];  // a copy, for the handler below
        const Hero* hero = ownHero(entry.hero);
        const auto* fate = Player_HeroFate::Instance()->GetSingleHeroFateInfo(entry.mark);
        auto* cell = list->Data(i)->Find<D_Canvas>("ItemCanvas");
        cell->setTag(entry.mark);
        cell->Show("ChoiceImg", entry.mark == m_mark);
        showHeroKind(cell, hero ? hero->GetHeroInfo() : Player_HeroFate::GetHeroInfoByHeroMark(entry.mark),
                     !hero, {.icon = "HeroImg"});
        cell->Show("FateImg", hero && fate);
        cell->SetText("FateNumLabel", hero && fate ? std::to_string(fate->level) : "");
        cell->RemoveAllEvent();
        onTap(cell, this, [this, entry] {
            if (!entry.hero) return say(TextNobody);
            m_mark = entry.mark;
            updateHeroList();
            updateAttrList();
        });
    }
}

void HeroFateViewFrame::updateAttrList() {
    const Hero* hero = entry() ? ownHero(entry()->hero) : nullptr;
    auto* list = get<D_ListBox>("CanvasMain.AttrListBox");
    show("CanvasMain.NotHaveLabel", !hero);
    list->setVisible(hero);
    if (!hero) return;
    std::vector<Source> offered;
    for (const Source& source : sources)
        if (isOffered(*hero, source.type)) offered.push_back(source);
    list->Build(int(offered.size()) + 1);  // the first row is for the sum
    for (int i = 0; i < list->Count(); ++i) {
        auto* row = list->Data(i)->Find<D_Canvas>("ItemCanvas");
        const bool isSum = i == 0;
        row->Show("bkg", i % 2 == 0);
        for (const char* part : {"HeroLabel", "TotleLabel", "TotleMaxLabel"}) row->Show(part, isSum);
        for (const char* part : {"Title", "FateLabel", "FateMaxLabel", "ImgUpgrade"}) row->Show(part, !isSum);
        if (isSum) {
            showSum(row, *hero);
        } else {
            const auto [source, name] = offered[size_t(i) - 1];
            showSource(row, *hero, source, name);
        }
    }
}

void HeroFateViewFrame::showSum(D_Canvas* row, const Hero& hero) {
    const int32_t most = Player_HeroFate::Instance()->GetHeroAttrTotleMaxFate(&hero);
    row->SetText("HeroLabel", uint32_t(hero.GetHeroInfo()->NameID));
    row->SetText("TotleLabel", formatText("+%d", entry()->score));
    row->SetText("TotleMaxLabel", formatText(GetTextInfo(TextSum), most));
    constexpr float gap = 12;
    placeBehind(row->Find<D_Label>("TotleLabel"), row->Find("TotleMaxLabel"), gap);
}

void HeroFateViewFrame::showSource(D_Canvas* row, const Hero& hero, HFCalcType source, uint32_t name) {
    Player_HeroFate* fates = Player_HeroFate::Instance();
    const int32_t score = fates->CalcHeroFateByType(&hero, source),
                  most = fates->GetHeroAttrMaxFate(&hero, source);
    row->SetText("Title", name);
    row->SetText("FateLabel", formatText("+%d", score));
    row->SetText("FateMaxLabel", mostText(std::to_string(most)));
    auto* arrow = row->Find("ImgUpgrade");
    arrow->RemoveAllEvent();
    onTap(arrow, this, [this, source] { openGrowth(source); });
    row->Enable("ImgUpgrade", score < most);
}

void HeroFateViewFrame::openGrowth(HFCalcType type) {
    const uint32_t id = entry() ? entry()->hero : 0;
    const Hero* hero = ownHero(id);
    if (!hero) return;
    switch (type) {
        case FateOfLevel: return HeroHandleFrame::Instance()->goShow(id, HandleExp, this);
        case FateOfSkill: return HeroFrame::Instance()->DirectShowHeroDevour(hero);
        case FateOfTalent: return HeroFrame::Instance()->ShowHeroTalentInfo(hero);
        case FateOfVerse: return HeroFrame::Instance()->ShowHeroPosy(hero);
        case FateOfRefining: return SoulArmsInfoFrame::Instance()->ShowSoulArmsRefineInfo(hero);
        case FateOfSoulArmsSkill:
            if (const SoulArmsInfoNode* arms = hero->GetSoulArms())
                SoulArmsSkillFrame::Instance()->ShowType(SoulArmsSkillFrame::Draws,
                                                         soulArmsTables().GetSoulArmsBaseInfo(arms->id));
            return;
        case FateOfSoulArms:
            if (hero->GetSoulArms()) return SoulArmsInfoFrame::Instance()->ShowSoulArmsUpgradeInfo(hero);
            return HeroFrame::Instance()->DirectShowHeroInfo_SoulArms(hero);
        case FateOfBase:
        case FateTypes: return;
    }
}
