#include "Classes/UI/SoulArms/HeroSoulArmsPage.h"

#include "Classes/Data/Gear.h"
#include "Classes/Data/HeroGrowth.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Logic/Town/MissingHouse.h"
#include "Classes/Net/NetCenter/SoulArmsMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/SoulArms/SoulArmsCards.h"
#include "Classes/UI/SoulArms/SoulArmsInfoFrame.h"
#include "Classes/Widgets/D_Canvas.h"

namespace {
enum : uint32_t {
    TextCantWear = 117702,
    TextAwakenFirst = 117703,
    TextCouldWear = 117704,
    TextWear = 117719,
    TextNeedsFinishedHeirloom = 117722
};

// The labels of what a soul arm gives, by `HeroBonus`.
constexpr struct {
    const char *name, *value;
    uint32_t text;
} Bonuses[HeroBonusCount] = {
    {.name = "HpLabel", .value = "HpValue", .text = Texts::HitPoints},
    {.name = "AttackLabel", .value = "AttackValue", .text = Texts::Damage},
    {.name = "TenacityLabel", .value = "TenacityValue", .text = Texts::Tenacity},
    {.name = "HitLabel", .value = "HitValue", .text = Texts::Force},
    {.name = "DodgeLabel", .value = "DodgeValue", .text = Texts::Dodge},
    {.name = "RoquetLabel", .value = "RoquetValue", .text = Texts::Parry},
    {.name = "CritLabel", .value = "CritValue", .text = Texts::LuckyBlows},
};
const std::string BonusCanvas = "InfoCanvs.AttrCanvs.";

}  // namespace

void HeroSoulArmsPage::attach(BaseFrame* frame, D_Canvas* page) {
    m_page = page;
    m_text.attach(page->Find<D_Canvas>("InfoCanvs.IntroCanvs.SkillCanvs"),
                  {.label = "CommentLabel", .text = "ScrollLabComment"});
    onTap(page->Find("BaseCanvs.GetSoulArmsCanvs"), frame, [this] { _SoulArms_GetClick(); });
    onTap(page->Find("GoSoulArmsCanvs"), frame, [this] {
        const Hero* hero = ownHero(m_hero);
        if (hero && hero->GetSoulArms())
            SoulArmsInfoFrame::Instance()->ShowSoulArmsInfo(soulArmsKind(hero->GetSoulArms()->id));
    });
    for (const auto& bonus : Bonuses) page->SetText(BonusCanvas + bonus.name, bonus.text);
    page->SetText("InfoCanvs.IntroCanvs.NoSkillCanvs.Label", TextNeedsFinishedHeirloom);
    page->SetText("GoSoulArmsCanvs.Label", Texts::Values);
}

void HeroSoulArmsPage::show(const Hero* hero) {
    m_page->setVisible(hero && hero->GetHeroInfo());
    if (!m_page->isVisible()) return;
    m_hero = uint32_t(hero->GetID());
    const bool wears = hero->GetSoulArms() && soulArmsKind(hero->GetSoulArms()->id);
    m_page->Show("BaseCanvs", !wears);
    m_page->Show("InfoCanvs", wears);
    m_page->Show("GoSoulArmsCanvs", wears);
    if (wears)
        _refreshSoulArms_Info(*hero);
    else
        _refreshSoulArms_Base(*hero);
}

void HeroSoulArmsPage::_refreshSoulArms_Base(const Hero& hero) {
    auto* base = m_page->Find<D_Canvas>("BaseCanvs");
    const T_HeroInfo& kind = *hero.GetHeroInfo();
    const bool canWear = !kind.UnFight && kind.Quality == QualityPurple;
    const SoulArmsBaseInfo* offered =
        canWear && kind.Awake ? Player_SoulArms::Instance()->GetSoulArmsForHero(&kind) : nullptr;
    m_offered = offered ? offered->ID : 0;
    base->Show("InfoCanvs", offered);
    base->Show("GetSoulArmsCanvs", offered);
    // No tip is shown for heroes of a quality above purple. At present there are no such heroes.
    base->Show("TipCanvs_1", !offered && (kind.UnFight || kind.Quality <= QualityPurple));
    base->SetText("TipCanvs_1.Tip", canWear && !kind.Awake ? TextAwakenFirst : TextCantWear);
    if (!offered) return;
    auto* info = base->Find<D_Canvas>("InfoCanvs");
    showSoulArms(info, *offered);
    info->SetText("NameLabel", uint32_t(offered->NameId));
    info->SetText("CommentLabel", TextCouldWear);
    base->SetText("GetSoulArmsCanvs.Label", ownSoulArms(m_offered) ? TextWear : Texts::Collect);
}

void HeroSoulArmsPage::_SoulArms_GetClick() const {
    const SoulArmsBaseInfo* kind = soulArmsKind(m_offered);
    const Hero* hero = ownHero(m_hero);
    if (!kind || !hero) return;
    if (!Player_SoulArms::Instance()->IsSoulArmsHallBuilding()) return say(whyNoHouse(Houses::Smithy));
    switch (Player_SoulArms::Instance()->GetSoulArmsStatus(*kind)) {
        case SoulArmsReady: RequestActivateSoulArms(m_offered); return;
        case SoulArmsOwned: return RequestEquipSoulArms(hero->GetHeroInfo()->Mark, m_offered);
        case SoulArmsLocked:
        case SoulArmsWorn: return;
    }
}

void HeroSoulArmsPage::_refreshSoulArms_Info(const Hero& hero) {
    const SoulArmsInfoNode& arms = *hero.GetSoulArms();
    const SoulArmsBaseInfo& kind = *soulArmsKind(arms.id);
    auto* intro = m_page->Find<D_Canvas>("InfoCanvs.IntroCanvs");
    showSoulArms(intro, kind);
    intro->SetText("NameLabel", uint32_t(kind.NameId));
    const SoulArmsSkillInfo* skill = soulArmsSkill(arms.skill);
    intro->Show("SkillCanvs", skill);
    intro->Show("NoSkillCanvs", !skill);
    m_text.SetText(showSoulArmsSkill(intro->Find<D_Canvas>("SkillCanvs"), skill));
    for (size_t i = 0; i < std::size(Bonuses); ++i)
        m_page->SetText(BonusCanvas + Bonuses[i].value, "+" + std::to_string(hero.soulArmsBonuses()[i]));
}
