#include "Classes/UI/GuildDomain/CD_HeroSiteFrame.h"

#include <algorithm>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/StaticDB_Consortia.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/GuildDomain/CD_MainFrame.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextNotAllowed = 115109,
    TextTitle = 115117,
    TextNotHere = 115131,
    TextEmpty = 992756,
    TextNoGuides = 992757,
    TextLeaderChooses = 992774
};
constexpr std::pair<const char*, uint32_t> captions[] = {{"AtkLabel", Texts::Damage},
                                                         {"HpLabel", Texts::HitPoints},
                                                         {"AtkSpeedLabel", Texts::AttackPause},
                                                         {"MoveSpeedLabel", Texts::WalkingSpeed}};

ConsortiaPlayer& hill() { return *GetConsortiaPlayer(); }

}  // namespace

void CD_HeroSiteFrame::_initUI() {
    FormBase::_initUI();
    onClick("NextCanvs", [this] { goToNextPorch(); });
}

void CD_HeroSiteFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    for (auto [label, text] : captions) setText(std::string("AtrCanvs.") + label, text);
}

void CD_HeroSiteFrame::Show(const Building* site, FormBase* caller) {
    if (!site) return;
    m_caller = caller;
    m_site = site->GetID();
    openOrUpdate();
}

void CD_HeroSiteFrame::ShowFor(const ScreenTarget& target) { Show(hill().GetBuilding(target.building)); }

void CD_HeroSiteFrame::Refresh() {
    if (IsShow()) _initData();
}

const Hero* CD_HeroSiteFrame::postedHero() const {
    const Building* site = hill().GetBuilding(m_site);
    return site ? hill().heroOn(*site) : nullptr;
}

bool CD_HeroSiteFrame::canBePosted(const Hero& hero) const {
    return hero.fights() && (!hero.site || hero.site == m_site);
}

void CD_HeroSiteFrame::_initData() {
    FormBase::_initData();
    showPostedHero();
    const Building* site = hill().GetBuilding(m_site);
    show("NextCanvs", site && hill().GetBuildingNumByID(site->GetBaseID()) > 1);

    std::vector<Hero*> heroes;
    for (auto [id, hero] : hill().GetHeroList())
        if (hero->fights()) heroes.push_back(hero);
    const bool mayChoose = Guild::HaveConsortiaAuthority(ConsortiaOpt::PlaceHeroes);
    setText("Empty.Label", heroes.empty() ? TextNoGuides : mayChoose ? TextEmpty : TextLeaderChooses);
    std::stable_sort(heroes.begin(), heroes.end(), SortHero);
    auto* list = get<D_ListBox>("ListBoxCanvs.HeroListBox");
    buildInPlace(list, int(heroes.size()));
    for (size_t i = 0; i < heroes.size(); ++i) {
        const Hero& hero = *heroes[i];
        auto* cell = list->Data(int(i))->Find<D_Canvas>("HeroCanvs");
        cell->setTag(hero.GetID());
        showHeroHead(cell, hero, {.icon = "HeroImg"});
        cell->Show("ChoiceImg", &hero == postedHero());
        cell->Find<D_Image>("HeroImg")->SetGray(!canBePosted(hero));
        cell->RemoveAllEvent();
        cell->SetToggle(true);
        onTap(cell, this, [this, id = uint32_t(hero.GetID())] { choose(id); });
    }
}

void CD_HeroSiteFrame::showPostedHero() {
    const Hero* hero = postedHero();
    const T_HeroInfo* kind = hero ? hero->GetHeroInfo() : nullptr;
    auto* panel = get<D_Canvas>("HeroCanvas");
    show("AtrCanvs", kind);
    show("Empty", !kind);
    for (const char* part : {"HeroImg", "TitleCanvs", "LvlCanvs", "StarCanvs"}) panel->Show(part, kind);
    if (!kind) {
        m_glow.stop();
        return panel->SetPicture("BkImage", "ui/res/soldier/soldier_img_bk.png");
    }
    ShowHeroOnStage(panel->Find<D_Image>("HeroImg"), panel->Find<D_Image>("BkImage"), *kind, m_glow);
    panel->SetText("TitleCanvs.NameLabel", uint32_t(kind->NameID));
    panel->SetText("LvlCanvs.LvlLabel", formatText("%d/%d", int(hero->GetLvl()), kind->MaxLvl));
    ShowHeroStars(panel->Find<D_Canvas>("StarCanvs"), hero);
    const auto write = [this](const char* label, const std::string& value) {
        setText(std::string("AtrCanvs.") + label, value);
    };
    write("AtkNumLabel", std::to_string(hero->GetAttack()));
    write("HpNumLabel", std::to_string(hero->GetMaxHP()));
    write("AtkSpeedNumLabel", attackSpeedText(kind->Attack_Speed));
    write("MoveSpeedNumLabel", std::to_string(kind->Move_Speed));
    const T_SkillInfo* skill = skillTables().GetSkillInfo(hero->GetSkillId());
    show("AtrCanvs.SkillInfoCanvs", skill);
    if (!skill) return;
    setPicture("AtrCanvs.SkillInfoCanvs.IconImg", skill->Icon);
    setText("AtrCanvs.SkillInfoCanvs.Lvl",
            formatText("%d/%d", hero->GetSkillLvl(), StaticDB_Consortia::Instance()->skillLevels()));
}

// Posts a hero on the porch; if he is there already, he leaves it.
void CD_HeroSiteFrame::choose(uint32_t id) {
    const Hero* hero = hill().GetHeroById(id);
    if (!hero) return;
    if (!Guild::HaveConsortiaAuthority(ConsortiaOpt::PlaceHeroes)) return say(TextNotAllowed);
    if (!canBePosted(*hero)) return say(TextNotHere);
    hill().MyRequestSetGuildHeroBase(m_site, hero == postedHero() ? nullptr : hero);
}

// Shows the guild's next porch. If there is only one, shows the same porch again.
void CD_HeroSiteFrame::goToNextPorch() {
    const Building* site = hill().GetBuilding(m_site);
    if (!site) return;
    const BuildingList& all = hill().GetBuildingList();
    auto at = all.find(m_site);
    do {
        if (++at == all.end()) at = all.begin();
    } while (at->second->GetBaseID() != site->GetBaseID());
    hill().MoveNodeByBuilding(at->second);
    CD_MainFrame::Instance()->ResetControl();
    Show(at->second);
}
