#include "Classes/UI/Heroes/HeroPromotionFrame.h"

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Faces.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Heroes/HeroPrice.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using namespace engine;

HeroPromotionFrame::HeroPromotionFrame() : FormBase("HeroPromotion.xml") {
    NC::AddListener(NC::StarRequested, [this] { RefreshReqUpgradeHeroStar(); });
}

const Hero* HeroPromotionFrame::hero() const { return ownHero(m_hero); }

void HeroPromotionFrame::_initUI() {
    FormBase::_initUI();
    find(m_info, "HeroPromotionCanvs.InfoCanvs");
    onClick("BackImg", &HeroPromotionFrame::_backClick);
    onClick(m_info->Find("TermCanvs.UpgradeCanvs"), &HeroPromotionFrame::_promoteClick);
    for (const char* icon : {"MoneyImg", "HonorImg", "StarImg"})
        onClick(m_info->Find(std::string("TermCanvs.") + icon), &HeroPromotionFrame::_IconClick, Silent);
}

void HeroPromotionFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Promote));
    const std::pair<const char*, uint32_t> texts[] = {{"AtrCanvs.GradeCanvs.Label", Texts::Level},
                                                      {"AtrCanvs.AttackCanvs.Label", Texts::Damage},
                                                      {"AtrCanvs.LifeCanvs.Label", Texts::HitPoints},
                                                      {"AtrCanvs.AtkSpeedCanvs.Label", Texts::AttackPause},
                                                      {"AtrCanvs.MoveSpeedCanvs.Label", Texts::WalkingSpeed},
                                                      {"TermCanvs.Consume", TextCostOfStar},
                                                      {"TermCanvs.UpgradeCanvs.Label", Texts::Promote}};
    for (auto [label, text] : texts) m_info->Find<D_Label>(label)->SetTextId(text);
}

void HeroPromotionFrame::Show(const Hero* hero) {
    if (!hero) return;
    m_hero = uint32_t(hero->GetID());
    m_lock.release();
    FormBase::Show();
}

void HeroPromotionFrame::ShowFor(const ScreenTarget& target) { Show(ownHero(target.hero)); }

void HeroPromotionFrame::_initData() {
    FormBase::_initData();
    if (hero() && hero()->GetHeroInfo()) _promotion_setCurHeroInfo(*hero());
}

void HeroPromotionFrame::_promotion_setCurHeroInfo(const Hero& hero) {
    const T_HeroInfo& now = *hero.GetHeroInfo();
    const T_HeroInfo* next = heroTables().GetHeroInfo(uint16_t(now.NextID));
    ShowHeroOnStage(m_info->Find<D_Image>("HeroCanvs.HeroImg"), m_info->Find<D_Image>("HeroCanvs.BkImg"), now,
                    m_effects);
    m_info->Find<D_Label>("HeroCanvs.TitleCanvs.NameLabel")->SetTextId(uint32_t(now.NameID));

    const int level = int(hero.GetLvl());
    const auto show = [&](const std::string& row, const std::string& before, const std::string& after) {
        ShowStarGain(m_info->Find<D_Canvas>("AtrCanvs." + row), before, next ? after : "");
    };
    const T_HeroInfo& then = next ? *next : now;
    const auto number = [](int64_t n) { return std::to_string(n); };
    const int levelsGained = level - 1;
    show("StarCanvs", number(now.Star), number(then.Star));
    show("GradeCanvs", formatText("%d/%d", level, now.MaxLvl), formatText("%d/%d", level, then.MaxLvl));
    show("AttackCanvs", number(hero.GetAttack()), number(then.Attack + then.Attack_Grow * levelsGained));
    show("LifeCanvs", number(hero.GetMaxHP()), number(then.HP + then.HP_Grow * levelsGained));
    show("AtkSpeedCanvs", attackSpeedText(now.Attack_Speed), attackSpeedText(then.Attack_Speed));
    show("MoveSpeedCanvs", number(now.Move_Speed), number(then.Move_Speed));
    m_info->Find<D_Image>("AtrCanvs.StarCanvs.CurAwakeImg")->SetImage(GetHeroAwakeResources(now.Awake));
    auto* awakening = m_info->Find<D_Image>("AtrCanvs.StarCanvs.NewAwakeImg");
    awakening->setVisible(next);
    awakening->SetImage(GetHeroAwakeResources(then.Awake));

    ShowHeroPrice(m_info->Find<D_Canvas>("TermCanvs"), now);
    const bool canHaveStar = next && level >= now.MaxLvl;
    enableButton(canHaveStar);
    if (canHaveStar) glowForPromotion(m_effects, m_info->Find("AtrCanvs.StarCanvs.CurImg"));
}

void HeroPromotionFrame::enableButton(bool on) {
    auto* button = m_info->Find<D_Canvas>("TermCanvs.UpgradeCanvs");
    button->SetTouchEnable(on);
    button->Find<D_Image>("BkgImg")->SetGray(!on);
}

void HeroPromotionFrame::_promoteClick(D_Control*) {
    if (hero()) PayHeroStar(*hero(), this);
}

void HeroPromotionFrame::RefreshReqUpgradeHeroStar() {
    if (!IsShow()) return;
    m_lock.take();
    enableButton(false);
}

void HeroPromotionFrame::RespUpgradeHeroStar() {
    m_lock.release();
    if (!IsShow() || !hero()) return;
    m_info->markAsNew();  // taps for this star must not buy the next, which costs more
    _promotion_setCurHeroInfo(*hero());
    CheerNewStar(m_effects, m_info->Find("HeroCanvs.HeroImg"));
}

void HeroPromotionFrame::_backClick(D_Control*) {
    m_effects.stop();
    const Hero* hero = this->hero();
    Close();
    HeroFrame::Instance()->DirectShowHeroInfo(hero);
}

void HeroPromotionFrame::_closeClickEvt(D_Control* control) {
    m_effects.stop();
    FormBase::_closeClickEvt(control);
}
