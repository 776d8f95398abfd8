#include "Classes/UI/Festivals/FestivalHeroSelectFrame.h"

#include <algorithm>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Faces.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Festivals/FestivalFrame.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

enum : uint32_t { TextNobody = 2214, TextWhoLeaves = 993606 };

// Combines awakenings, stars and level into a number, to compare heroes.
int rank(const T_HeroInfo& kind, int level) {
    constexpr int star = 1000, awakening = 10 * star;
    return kind.Awake * awakening + kind.Star * star + level;
}

// Whether the hero can be given away: he isn't locked, and has no post, verses, companion or team.
bool isFree(const Hero& hero) {
    return !hero.tower && !hero.site && !hero.totem && !hero.HasPosys() && !hero.locked && !hero.companion &&
           !CHeroTeamMgr::Instance()->IsHeroInTeam(TeamAny, hero);
}

bool suits(const Hero& hero, const FestivalHeroInfo& wanted) {
    const T_HeroInfo *kind = hero.GetHeroInfo(), *asked = heroTables().GetHeroInfo(wanted.kind);
    return kind && asked && kind->Mark == asked->Mark &&
           rank(*kind, int(hero.GetLvl())) >= rank(*asked, wanted.level) &&
           hero.GetSkillLvlAll() >= wanted.skillLevel && isFree(hero);
}

std::vector<const Hero*> heroesFor(const FestivalHeroInfo& wanted) {
    std::vector<const Hero*> heroes;
    for (const auto& [id, hero] : ownHeroes())
        if (suits(*hero, wanted)) heroes.push_back(hero);
    return heroes;
}

// Shows a hero's skill and its level; hides both if he has none.
void showSkill(D_Canvas* canvas, const char* icon, const char* level, const T_SkillInfo* skill) {
    canvas->Show(icon, skill);
    canvas->Show(level, skill);
    if (!skill) return;
    canvas->SetPicture(icon, skill->Icon);
    canvas->SetText(level, levelText(skill->Lvl));
}

const T_SkillInfo* skillOf(const T_HeroInfo& kind, int level) {
    return kind.UnFight ? nullptr : skillTables().GetSkillInfo(uint16_t(kind.Skill1), uint8_t(level));
}

}  // namespace

void showFestivalHero(D_Canvas* card, const Hero* hero, const FestivalHeroInfo& wanted) {
    const T_HeroInfo* kind = hero ? hero->GetHeroInfo() : heroTables().GetHeroInfo(wanted.kind);
    if (!kind) return;
    if (hero) {
        showHeroHead(card, *hero);
    } else {
        constexpr bool gray = false;
        showHeroKind(card, kind, gray);
        for (const char* part : {"BkImg", "TopLevelImg", "PosyIcon", "PetCanvs", "HeroLockImg", "LockImg"})
            card->Show(part, false);
        card->SetText("LvlLabel", levelText(wanted.level));
        card->SetText("StarNumLabel", std::to_string(kind->Star));
        card->Show("StarImg");
        card->Show("AwakeImg", kind->Awake);
        if (kind->Awake) card->SetPicture("AwakeImg", GetHeroAwakeResources(kind->Awake));
    }
    const T_SkillInfo* skill = skillOf(*kind, hero ? hero->GetSkillLvlAll() : wanted.skillLevel);
    showSkill(card, "CareerImg", "SLvlLabel", skill);
    card->Show("talentIconBg", skill);
    // Level 1 isn't shown: it says nothing, and would look like the hero's own level.
    card->Show("SLvlLabel", skill && skill->Lvl > 1);
}

FestivalHeroSelectFrame::FestivalHeroSelectFrame() : BaseFrame("FestivalHeroSelect.xml") { m_bCenter = true; }

bool FestivalHeroSelectFrame::hasFestivalHero(const FestivalHeroInfo& wanted) {
    return !heroesFor(wanted).empty();
}

void FestivalHeroSelectFrame::_initUI() {
    BaseFrame::_initUI();
    layout()->SetEvtPriority(AboveScreens);
    find(m_list, "PopFrame.HeroListBox");
    onClick("PopFrame.CloseImg", [this] { Close(); });
    onClick("PopFrame.SubMitCanvas", [this] {
        Close();
        FestivalFrame::Instance()->SetHeroSelect(m_hero);
    });
}

void FestivalHeroSelectFrame::_setText() {
    BaseFrame::_setText();
    setText("PopFrame.TitleLabel", TextWhoLeaves);
    setText("PopFrame.SubMitCanvas.Label", Texts::Ok);
    setText("PopFrame.NullCanvs.Label", TextNobody);
}

void FestivalHeroSelectFrame::Show(const FestivalHeroInfo& wanted, uint32_t chosen) {
    Show();
    std::vector<const Hero*> heroes = heroesFor(wanted);
    // Heroes whom the player has chosen for another card of this festival aren't offered again.
    std::erase_if(heroes, [chosen](const Hero* hero) {
        const auto id = uint32_t(hero->GetID());
        return id != chosen && FestivalFrame::Instance()->IsHeroSelected(id);
    });
    std::ranges::stable_sort(heroes, {},
                             [](const Hero* hero) { return std::pair(hero->GetBaseID(), hero->GetLvl()); });
    show("PopFrame.NullCanvs", heroes.empty());
    m_list->Build(int(heroes.size()));
    for (int i = 0; i < m_list->Count(); ++i) {
        const Hero& hero = *heroes[size_t(i)];
        auto* row = m_list->Data(i)->Find<D_Canvas>("ItemCanvas");
        row->setTag(hero.GetID());
        row->SetText("NameLabel", uint32_t(hero.GetHeroInfo()->NameID));
        showFestivalHero(row->Find<D_Canvas>("HeroCanvs"), &hero, wanted);
        for (const char* mark : {"HeroCanvs.ChangeImg", "HeroCanvs.SelImg"}) row->Show(mark, false);
        showSkill(row, "TalentImg", "TalentLvl", skillTables().GetSkillInfo(hero.GetTalentSkillId()));
        onTap(row, this, [this, id = uint32_t(hero.GetID())] { _setHeroId(id == m_hero ? 0 : id); });
    }
    _setHeroId(chosen);
}

// Chooses a hero and marks his row. If he isn't in the list, nobody is chosen.
void FestivalHeroSelectFrame::_setHeroId(uint32_t hero) {
    m_hero = 0;
    for (int i = 0; i < m_list->Count(); ++i) {
        auto* row = m_list->Data(i)->Find<D_Canvas>("ItemCanvas");
        const bool chosen = hero && uint32_t(row->getTag()) == hero;
        row->Show("CheckImg", chosen);
        if (chosen) m_hero = hero;
    }
    enable("PopFrame.SubMitCanvas", m_hero);
}
