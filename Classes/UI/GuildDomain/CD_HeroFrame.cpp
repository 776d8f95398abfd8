#include "Classes/UI/GuildDomain/CD_HeroFrame.h"

#include <algorithm>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/StaticDB_Consortia.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Logic/Player/FullStores.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/Price.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/GuildDomain/CD_HeroPromotionFrame.h"
#include "Classes/UI/Heroes/HeroBars.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextLeft = 115101,
    TextStarBrings = 115102,
    TextTooPoor = 115103,
    TextPromotion = 115112,
    TextTitle = 115115
};
constexpr int GivenEffect = 251;
constexpr int Columns = 3;  // columns in the list of heroes
constexpr int Choices = 3;  // how many gifts the member can choose from
// Label for how many times a gift counts.
constexpr const char* TimesLabel = "HeroDonateCanvs.InfoCanvs.CritLabel";
constexpr float RestSeconds = 1;  // how long the `DonateButtons` are disabled after a tap
constexpr uint16_t NoChoice = 0;  // for a star, there is only one kind of donation
constexpr const char* StarButton = "HeroDonateCanvs.StarCanvs.Item.DonateCanvs";
constexpr const char* DonateButtons[] = {"HeroDonateCanvs.ChoiceCanvs.Item1.DonateCanvs",
                                         "HeroDonateCanvs.ChoiceCanvs.Item2.DonateCanvs",
                                         "HeroDonateCanvs.ChoiceCanvs.Item3.DonateCanvs", StarButton};
constexpr GuildDonation Tabs[] = {DonateExp, DonateSkill};  // each is also the number of its tab

StaticDB_Consortia& tables() { return *StaticDB_Consortia::Instance(); }
ConsortiaPlayer& hill() { return *GetConsortiaPlayer(); }

// Shows the bar in "ProgressExp", and its numbers in the label on it.
void showBar(D_Canvas* canvas, const HeroBar& bar) {
    const int maximum = std::max(bar.maximum, 1);  // `bar.maximum` is 0 if the tables have no further star
    auto* progress = canvas->Find<D_Progress>("ProgressExp");
    progress->SetMaximum(maximum);
    progress->SetContentValue(std::clamp(bar.value, 0, maximum));
    canvas->SetText("ProgressExpLabel", bar.text());
}

// Returns the demand for its picture, without the amount, which has a label of its own.
Goods withoutAmount(const Goods& demand) { return {.type = demand.type, .id = demand.id}; }

const T_SkillInfo* skillOf(const Hero& hero) { return skillTables().GetSkillInfo(hero.GetSkillId()); }

// How far donations of this kind have brought the hero towards his next level or star.
HeroBar progressOf(const Hero& hero, GuildDonation donation) {
    const uint16_t kind = hero.GetHeroInfo()->Id;
    switch (donation) {
        case DonateExp: return HeroExpBar(kind, int(hero.GetLvl()), hero.GetExp());
        case DonateSkill: return HeroSkillBar(kind, hero.GetSkillLvl(), hero.GetSkillExp());
        case DonateStar: break;
    }
    const auto* config = tables().GetGuildDonateHeroStarConfig(uint16_t(hero.GetLvl()));
    return {hero.guildStar, config ? config->NeedExp : 0};
}

}  // namespace

void CD_HeroFrame::_initUI() {
    FormBase::_initUI();
    onClick("BackImg", [this] { _changeTab(m_page == PageDonate ? PageInfo : PageList); });
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2"});
    m_tabs.onChoose([this](int tab) {
        m_donation = GuildDonation(tab);
        _changeTab(PageDonate);
    });
    onClick("HeroInfoCanvs.LeftCanvs.PreImg", [this] { turn(-1); });
    onClick("HeroInfoCanvs.LeftCanvs.NextImg", [this] { turn(1); });
    onClick("HeroInfoCanvs.BaseInfoCanvs.ExpCanvs.UpgradeCanvs", [this] { learn(); });
    onClick("HeroInfoCanvs.BaseInfoCanvs.SkillInfoCanvs.UpgradeCanvs", [this] {
        m_donation = DonateSkill;
        _changeTab(PageDonate);
    });
    m_skillText.attach(get<D_Canvas>("HeroInfoCanvs.BaseInfoCanvs.SkillInfoCanvs"),
                       {.label = "CommentLabel", .text = "CommentText"});
    m_timesAt = get(TimesLabel);
    onClick(StarButton, [this] { _donateClick(NoChoice); });
}

void CD_HeroFrame::_setText() {
    FormBase::_setText();
    m_tabs.setText(DonateExp, Texts::Learn);
    m_tabs.setText(DonateSkill, Texts::Practice);
    setText("HeroInfoCanvs.BaseInfoCanvs.ExpCanvs.UpgradeCanvs.Label", Texts::Learn);
    setText("HeroInfoCanvs.BaseInfoCanvs.SkillInfoCanvs.UpgradeCanvs.Label", Texts::Practice);
    for (const char* button : DonateButtons) setText(std::string(button) + ".Label", Texts::Give);
    setText("HeroDonateCanvs.StarCanvs.RewardCanvs.Tips", TextStarBrings);
}

// --- Pages

void CD_HeroFrame::Show(E_CDHeroFrameTab page) {
    m_page = page;
    if (IsShow())
        _changeTab(page);
    else
        FormBase::Show();
}

void CD_HeroFrame::ShowHeroInfo(uint32_t hero) {
    if (!hill().GetHeroById(hero)) return;
    m_hero = hero;
    Show(PageInfo);
}

void CD_HeroFrame::ShowHeroDonate(uint32_t hero, GuildDonation donation) {
    if (!hill().GetHeroById(hero)) return;
    m_hero = hero;
    m_donation = donation;
    Show(PageDonate);
}

void CD_HeroFrame::_initData() {
    FormBase::_initData();
    show(TimesLabel, false);
    m_resting = false;
    _changeTab(m_page);
}

void CD_HeroFrame::_doClose() {
    for (Effects* effects : {&m_stars, &m_glow, &m_given}) effects->stop();
    get(TimesLabel)->stopActions();
    FormBase::_doClose();
}

const Hero* CD_HeroFrame::hero() const { return hill().GetHeroById(m_hero); }

std::vector<Hero*> CD_HeroFrame::sortedHeroes() const {
    std::vector<Hero*> heroes;
    for (auto [id, hero] : hill().GetHeroList())
        if (hero->GetHeroInfo()) heroes.push_back(hero);
    std::stable_sort(heroes.begin(), heroes.end(), SortHero);
    return heroes;
}

// If the hero has got the star for which the open page takes donations, opens his own page.
void CD_HeroFrame::Refresh() {
    if (!IsShow()) return;
    const Hero* shown = hero();
    const bool donatesForStar = m_page == PageDonate && m_donation == DonateStar;
    const bool hasStar = donatesForStar && shown && !ConsortiaPlayer::IsCanDonateStar(*shown) &&
                         !ConsortiaPlayer::IsCanPromotion(*shown);
    _changeTab(hasStar ? PageInfo : m_page);
}

void CD_HeroFrame::_changeTab(E_CDHeroFrameTab page) {
    const Hero* shown = hero();
    if (!shown || !shown->GetHeroInfo()) page = PageList;
    m_page = page;
    m_stars.stop();
    m_glow.stop();
    const bool hasTabs = page == PageDonate && m_donation != DonateStar;  // the tabs take the title's place
    SetTitle(hasTabs ? "" : GetTextInfo(page == PageDonate ? TextPromotion : TextTitle));
    show("BackImg", page != PageList);
    for (GuildDonation tab : Tabs) m_tabs.show(tab, hasTabs);
    show("HeroMainCanvs", page == PageList);
    show("HeroInfoCanvs", page == PageInfo);
    show("HeroDonateCanvs", page == PageDonate);
    if (page == PageList) return showList();
    if (page == PageInfo)
        showInfo(*shown);
    else
        showDonation(*shown);
}

// --- The list of guild heroes

void CD_HeroFrame::showList() {
    constexpr int rows = 3;
    const std::vector<Hero*> heroes = sortedHeroes();
    auto* list = get<D_ListBox>("HeroMainCanvs.HeroListBox");
    list->Build(std::max(int(heroes.size() + Columns - 1) / Columns, rows));
    for (int i = 0; i < list->Count() * Columns; ++i) {
        auto* cell = list->Data(i / Columns)->Find<D_Canvas>(formatText("HeroCanvs_%d", i % Columns + 1));
        cell->RemoveAllEvent();
        if (size_t(i) >= heroes.size()) {
            showNoHero(cell);
            continue;
        }
        const Hero& hero = *heroes[size_t(i)];
        showHeroHead(cell, hero);
        if (ConsortiaPlayer::IsCanPromotion(hero)) glowForPromotion(m_stars, cell->Find("StarImg"));
        onTap(cell, this, [this, id = uint32_t(hero.GetID())] { ShowHeroInfo(id); });
    }
}

// --- One hero

void CD_HeroFrame::showInfo(const Hero& hero) {
    const T_HeroInfo& kind = *hero.GetHeroInfo();
    auto* left = get<D_Canvas>("HeroInfoCanvs.LeftCanvs");
    ShowHeroOnStage(left->Find<D_Image>("HeroImg"), left->Find<D_Image>("BkImage"), kind, m_glow);
    left->SetText("NameLabel", uint32_t(kind.NameID));
    left->SetText("LvlCanvs.LvlLabel", formatText("%d/%d", int(hero.GetLvl()), kind.MaxLvl));
    ShowHeroStars(left->Find<D_Canvas>("StarCanvs"), &hero);
    if (ConsortiaPlayer::IsCanPromotion(hero)) glowForPromotion(m_stars, left->Find("StarCanvs.StarImg"));

    auto* info = get<D_Canvas>("HeroInfoCanvs.BaseInfoCanvs");
    info->SetPicture("ExpCanvs.IconRes",
                     hero.IsCanPromotionOnly() ? "ui/res/domain/icon_up.png" : "ui/res/domain/icon_exp.png");
    showBar(info->Find<D_Canvas>("ExpCanvs"), HeroExpBar(kind.Id, int(hero.GetLvl()), hero.GetExp()));
    const T_SkillInfo* skill = skillOf(hero);
    info->Show("SkillCanvs", skill);
    info->Show("SkillInfoCanvs", skill);
    if (!skill) return;
    info->SetPicture("SkillCanvs.Img", skill->Icon);
    info->SetText("SkillCanvs.Name", uint32_t(skill->NameId));
    info->SetText("SkillCanvs.Lvl", levelTextApart(hero.GetSkillLvl()));
    m_skillText.SetText(GetTextInfo(uint32_t(skill->TextId)));
}

void CD_HeroFrame::turn(int way) {
    const std::vector<Hero*> heroes = sortedHeroes();
    const auto here =
        std::ranges::find(heroes, int32_t(m_hero), [](const Hero* hero) { return hero->GetID(); });
    if (here == heroes.end()) return;
    const int count = int(heroes.size()), at = (int(here - heroes.begin()) + way + count) % count;
    m_hero = uint32_t(heroes[size_t(at)]->GetID());
    _changeTab(PageInfo);
}

void CD_HeroFrame::learn() {
    const Hero* shown = hero();
    if (!shown) return;
    if (ConsortiaPlayer::IsCanPromotion(*shown)) return CD_HeroPromotionFrame::Instance()->Show(m_hero);
    m_donation = ConsortiaPlayer::IsCanDonateStar(*shown) ? DonateStar : DonateExp;
    _changeTab(PageDonate);
}

// --- Donations for a hero

void CD_HeroFrame::showDonation(const Hero& hero) {
    const T_HeroInfo& kind = *hero.GetHeroInfo();
    const bool star = m_donation == DonateStar;
    if (!star) m_tabs.select(m_donation);
    auto* info = get<D_Canvas>("HeroDonateCanvs.InfoCanvs");
    showHeroHead(info->Find<D_Canvas>("HeroCanvs"), hero);
    info->SetText("NameLabel", uint32_t(kind.NameID));
    if (ConsortiaPlayer::IsCanPromotion(hero)) glowForPromotion(m_stars, info->Find("HeroCanvs.StarImg"));
    info->Show("IntegralCanvs", !star);
    info->SetText("IntegralCanvs.NumLabel", std::to_string(GetMainPlayer()->GetGuildIntegral()));
    showAttempts();

    const T_SkillInfo* skill = skillOf(hero);
    const bool practises = m_donation == DonateSkill;
    info->Show("SkillImg", !practises || skill);
    info->SetPicture("SkillImg", practises && skill ? skill->Icon : "ui/res/domain/icon_exp.png");
    info->SetText("Lvl", practises ? formatText("%d/%d", hero.GetSkillLvl(), tables().skillLevels())
                                   : levelText(hero.GetLvl()));
    showBar(info, progressOf(hero, m_donation));
    show("HeroDonateCanvs.ChoiceCanvs", !star);
    show("HeroDonateCanvs.StarCanvs", star);
    if (star)
        showStar(hero);
    else
        showChoices();
    enableDonations(!m_resting);
}

void CD_HeroFrame::showChoices() {
    constexpr int qualities = GuildDonateSingleConfig::Qualities;
    constexpr const char* grounds[qualities] = {"ui/res/frame/187_136_g.png", "ui/res/frame/187_136_b.png",
                                                "ui/res/frame/187_136_p.png"};
    const auto choices = hill().donationChoices();
    for (size_t i = 0; i < Choices; ++i) {
        auto* item = get<D_Canvas>(formatText("HeroDonateCanvs.ChoiceCanvs.Item%d", int(i) + 1));
        const GuildDonateSingleConfig* choice =
            i < choices.size() ? tables().GetGuildDonateSingleConfig(choices[i]) : nullptr;
        item->setVisible(choice);
        if (!choice) continue;
        item->Find("colorbkg")
            ->SetBackground(ImgFile, grounds[std::clamp(choice->quality, 0, qualities - 1)]);
        showReward(item->Find<D_Canvas>("ResItem"), withoutAmount(choice->Demand), this);
        showPrice(item->Find<D_Canvas>("Price"), choice->Demand);
        item->SetText("IntegralAddNum", formatText("+%d", choice->Integral));
        item->SetText("ExpAddNum",
                      formatText("+%d", m_donation == DonateSkill ? choice->SkillExp : choice->LvExp));
        auto* give = item->Find("DonateCanvs");
        give->RemoveAllEvent();
        onTap(give, this, [this, id = choice->ID] { _donateClick(id); });
    }
}

void CD_HeroFrame::showStar(const Hero& hero) {
    auto* stars = get<D_Canvas>("HeroDonateCanvs.StarCanvs");
    showReward(stars->Find<D_Canvas>("RewardCanvs.ResItem"), tables().promotionReward, this);
    const auto* config = tables().GetGuildDonateHeroStarConfig(uint16_t(hero.GetLvl()));
    stars->Show("Item", config);
    if (!config) return;
    showReward(stars->Find<D_Canvas>("Item.ResItem"), withoutAmount(config->Demand), this);
    showPrice(stars->Find<D_Canvas>("Item.Price"), config->Demand);
    stars->SetText("Item.ExpAddNum", formatText("+%d", tables().promotionExp));
}

void CD_HeroFrame::showAttempts() {
    const int64_t left = playerDomain->donationTime();
    setText("HeroDonateCanvs.InfoCanvs.TimeLabel",
            formatText(GetTextInfo(TextLeft), playerDomain->donations(), tables().donationLimit));
    setText("HeroDonateCanvs.InfoCanvs.CoolTime", left > 0 ? FormateDateTime(left) : "");
}

void CD_HeroFrame::Update() {
    if (IsShow() && m_page == PageDonate) showAttempts();
}

void CD_HeroFrame::enableDonations(bool on) {
    for (const char* button : DonateButtons) enable(button, on);
}

// Whether the hero can use this donation, and the player can pay it and take its reward. If not, tells him
// why. If the hero needs a star first, opens a question that leads to donations for it, or to his promotion.
bool CD_HeroFrame::mayDonate(const Hero& hero, uint16_t choice) {
    const auto refuse = [](uint32_t why) {
        say(why);
        return false;
    };
    const auto ask = [&](E_AlertType question) {
        AlertFrame::Instance()->Show(question, {hero.GetID()});
        return false;
    };
    if (m_donation != DonateSkill && ConsortiaPlayer::IsCanPromotion(hero))
        return ask(AlertGuildHeroNeedsLeader);
    if (m_donation == DonateStar) {
        const auto* config = tables().GetGuildDonateHeroStarConfig(uint16_t(hero.GetLvl()));
        if (!config || !IsPlayerTypeResEnough(&config->Demand)) return refuse(TextTooPoor);
        return hasRoomFor(tables().promotionReward);
    }
    const bool learnedAll =
        m_donation == DonateSkill ? ConsortiaPlayer::IsSkillExpFull(hero) : ConsortiaPlayer::IsExpFull(hero);
    if (learnedAll) return refuse(Texts::CantLearnMore);
    if (m_donation == DonateExp && ConsortiaPlayer::IsCanDonateStar(hero))
        return ask(AlertGuildHeroNeedsStar);
    const GuildDonateSingleConfig* gift = tables().GetGuildDonateSingleConfig(choice);
    if (!gift || !IsPlayerTypeResEnough(&gift->Demand)) return refuse(TextTooPoor);
    return true;
}

// Whether the player can take the reward. If not, tells him what is full.
bool CD_HeroFrame::hasRoomFor(const Goods& reward) {
    if (reward.type != RewardItem) {
        const bool full = IsPlayerRewardTypeResFull(reward.type, reward.amount);
        if (full) sayResFull(kindOfResource(reward.type));
        return !full;
    }
    CItemMgr* bag = CItemMgr::Instance();
    const ADDITEM_ERROR error = bag->CheckAddItemToBagValid(uint16_t(reward.id), reward.amount);
    if (error) bag->ShowAddItemErrorTip(error, this);
    return !error;
}

void CD_HeroFrame::_donateClick(uint16_t choice) {
    const Hero* shown = hero();
    if (!shown) return;
    if (playerDomain->donations() < 1) return say(Texts::OftenEnough);
    m_resting = true;
    enableDonations(false);
    auto* page = get("HeroDonateCanvs");
    page->stopActions();
    page->run(engine::Sequence::create(
        {engine::Delay::create(RestSeconds), engine::Call::create(engine::bind(this, [this] {
             m_resting = false;
             enableDonations(true);
         }))}));
    if (!mayDonate(*shown, choice)) return;
    // For a star, the request has the hero's level in place of a choice.
    const uint16_t value = m_donation == DonateStar ? uint16_t(shown->GetLvl()) : choice;
    playerDomain->MyRequestGuildDonate(m_donation, uint16_t(m_hero), value);
    showAttempts();
}

// Shows the effect of a donation. Some count several times, which a number shows.
void CD_HeroFrame::RespGuildDonate(const MSG_RESP_GUILD_DONATE& m) {
    if (!IsShow() || m_page != PageDonate || m.kind != m_donation) return;
    m_given.play(GivenEffect, get("HeroDonateCanvs.InfoCanvs.ProgressExp"));
    const bool showsTimes = m.times > 1;
    auto* times = get<D_Label>(TimesLabel);
    times->stopActions();
    times->StopFadeOut();
    times->setVisible(showsTimes);
    if (!showsTimes) return;
    constexpr float seconds = 0.5f, rise = 20;
    times->setPosition(m_timesAt);
    times->SetText(timesText(m.times));
    constexpr engine::Color3 few{178, 245, 46}, several{46, 219, 245}, many{253, 98, 245};
    times->SetColor(m.times < 3 ? few : m.times < 6 ? several : many);
    times->FadeOut(seconds);
    times->run(engine::Sequence::create(
        {engine::MoveBy::create(seconds, {0, uiScaled(rise)}),
         engine::Call::create(engine::bind(times, [times] { times->setVisible(false); }))}));
}
