#include "Classes/UI/GuildDomain/CD_HeroPromotionFrame.h"

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/GuildDomain/CD_HeroFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Heroes/HeroPrice.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextLearnFirst = 992547, TextOnlyLeader = 115107, TextTitle = 115112 };
const std::string Values = "HeroPromotionCanvs.AtrCanvs.";  // the path of the rows with the hero's values

}  // namespace

void CD_HeroPromotionFrame::_initUI() {
    FormBase::_initUI();
    onClick("BackImg", [this] {
        Close();
        CD_HeroFrame::Instance()->ShowHeroInfo(m_hero);
    });
    onClick("HeroPromotionCanvs.UpgradeCanvs", [this] { promote(); });
}

void CD_HeroPromotionFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("HeroPromotionCanvs.UpgradeCanvs.Label", Texts::Promote);
    constexpr std::pair<const char*, uint32_t> captions[] = {{"GradeCanvs", Texts::Level},
                                                             {"AttackCanvs", Texts::Damage},
                                                             {"LifeCanvs", Texts::HitPoints},
                                                             {"AtkSpeedCanvs", Texts::AttackPause},
                                                             {"MoveSpeedCanvs", Texts::WalkingSpeed}};
    for (auto [row, text] : captions) setText(Values + row + ".Label", text);
}

const Hero* CD_HeroPromotionFrame::hero() const { return GetConsortiaPlayer()->GetHeroById(m_hero); }

void CD_HeroPromotionFrame::Show(uint32_t hero) {
    m_hero = hero;
    if (this->hero()) FormBase::Show();
}

void CD_HeroPromotionFrame::_doClose() {
    m_effects.stop();
    FormBase::_doClose();
}

void CD_HeroPromotionFrame::_initData() {
    FormBase::_initData();
    m_effects.stop();
    const Hero* shown = hero();
    const T_HeroInfo* now = shown ? shown->GetHeroInfo() : nullptr;
    show("HeroPromotionCanvs", now);
    if (!now) return;
    m_shownStars = now->Star;
    const T_HeroInfo* next = now->NextID ? heroTables().GetHeroInfo(uint16_t(now->NextID)) : nullptr;
    ShowHeroOnStage(get<D_Image>("HeroPromotionCanvs.HeroCanvs.HeroImg"),
                    get<D_Image>("HeroPromotionCanvs.HeroCanvs.BkImg"), *now, m_effects);
    setText("HeroPromotionCanvs.HeroCanvs.NameLabel", uint32_t(now->NameID));

    // Each row shows a value as it is now, and as it is with another star, at the same level.
    const auto row = [&](const std::string& name, const std::string& before, const std::string& after) {
        ShowStarGain(get<D_Canvas>(Values + name), before, next ? after : "");
    };
    const int level = int(shown->GetLvl());
    const T_HeroInfo& then = next ? *next : *now;
    const auto grown = [=](int32_t base, int32_t growth) {
        return std::to_string(growth * int64_t(level - 1) + base);
    };
    const auto number = [](int64_t n) { return std::to_string(n); };
    row("StarCanvs", number(now->Star), number(then.Star));
    row("GradeCanvs", formatText("%d/%d", level, now->MaxLvl), formatText("%d/%d", level, then.MaxLvl));
    row("AttackCanvs", number(shown->GetAttack()), grown(then.Attack, then.Attack_Grow));
    row("LifeCanvs", number(shown->GetMaxHP()), grown(then.HP, then.HP_Grow));
    row("AtkSpeedCanvs", attackSpeedText(now->Attack_Speed), attackSpeedText(then.Attack_Speed));
    row("MoveSpeedCanvs", number(now->Move_Speed), number(then.Move_Speed));
    show(Values + "StarCanvs.NewImg", next);

    const bool canPromote = next && shown->IsCanPromotionOnly();
    get<D_Canvas>("HeroPromotionCanvs.UpgradeCanvs")->Find("Bkg")->SetGray(!canPromote);
    if (canPromote) glowForPromotion(m_effects, get(Values + "StarCanvs.CurImg"));
}

void CD_HeroPromotionFrame::RespUpgradeHeroStar() {
    if (!IsShow()) return;
    const int before = m_shownStars;
    _initData();
    if (m_shownStars == before) return;
    CheerNewStar(m_effects, get("HeroPromotionCanvs.HeroCanvs.HeroImg"));
}

void CD_HeroPromotionFrame::promote() {
    const Hero* shown = hero();
    if (!shown) return;
    if (!Guild::HaveConsortiaAuthority(ConsortiaOpt::PromoteHeroes)) return say(TextOnlyLeader);
    if (!shown->IsCanPromotionOnly()) return say(TextLearnFirst);
    RequestGuildHeroStar(uint16_t(m_hero));
}
