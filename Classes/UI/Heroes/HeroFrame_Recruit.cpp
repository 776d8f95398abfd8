#include "Classes/UI/Heroes/HeroFrame_Recruit.h"

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Bag/ItemsHeld.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Heroes/HeroRecruits.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Logic/Town/MissingHouse.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/RecruitRecords.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/LocalFile.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Activity/SmashEggRewardFrame.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/InfoHelpFrame.h"
#include "Classes/UI/Guide/FirstGuides.h"
#include "Classes/UI/HeroManual/HeroManualFrame.h"
#include "Classes/UI/Heroes/HeroClipFrame.h"
#include "Classes/UI/Heroes/Porches.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t {
    TextAsItems = 34466,
    TextAsHeroes = 34471,
    TextOneHero = 34497,
    TextThreeHeroes = 34498,
    TextKeepsakes = 34660,
    TextRibbons = 34661,
    TextManual = 34760,
    TextClosesIn = 34976,
    TextRing = 36540,
    TextNeedsPorch = 991494,
    TextForKeepsakes = 991495
};

HeroRecruits& recruits() { return *playerRecruits; }

// Returns `text` with the remaining time; empty once the time is over.
std::string remaining(uint32_t text, float seconds) {
    return seconds < 1 ? "" : formatText(GetTextInfo(text), timeLeftText(int64_t(seconds)));
}

}  // namespace

// --- Opening and closing

void HeroFrame_Recruit::Show() {
    if (IsShow()) return;
    if (!player().IsBuilt(Houses::CallingBell)) return say(whyNoHouse(Houses::CallingBell));
    FormBase::Show();
}

void HeroFrame_Recruit::ShowHeroRecruitMenu(FormBase* caller) {
    Show();
    if (!IsShow()) return;
    showMenu();
    m_caller = caller;
}

void HeroFrame_Recruit::ShowFor(const ScreenTarget& target) {
    if (target.tab) ShowTabType(RecruitTab(target.tab));
    ShowHeroRecruitMenu(nullptr);
}

void HeroFrame_Recruit::_initUI() {
    FormBase::_initUI();
    find(m_menu, "RecruitCanvsMenu");
    find(m_cards, "RecruitCanvsMenu.RecruitListBox");
    find(m_tabs, "TabCanvs.TabListBox");
    onClick("BackImg", &HeroFrame_Recruit::_backClick);
    onClick("RecruitCanvsMenu.OptImg", &HeroFrame_Recruit::_methodClick);
    onClick("RecruitCanvsMenu.Best3Canvs.Image", &HeroFrame_Recruit::_IconClick, Silent);
    onClick("RecruitCanvsMenu.HeroMoneyCanvs.addImage", &HeroFrame_Recruit::_buyCardsClick);
    onClick("RecruitCanvsMenu.HeroMoneyCanvs.Image", [this] {
        ShowRewardPopInfo({RewardItem, CallingCard, itemsHeld(CallingCard)}, this);
    });
    onClick("HeroRecruiCanvs.HonorCanvs.Image", &HeroFrame_Recruit::_IconClick, Silent);
    onClick("HeroRecruiCanvs.PorchCanvs.GoBtn", [this] { Porches::go(this); });
    m_results.attach(this, [this](RecruitDraw draw) { recruit(draw); });
}

void HeroFrame_Recruit::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Recruit));
    setText("HeroRecruiCanvs.TipName", TextAsItems);
    setText("HeroRecruiCanvs.PorchCanvs.Label", TextNeedsPorch);
    setText("HeroRecruiCanvs.PorchCanvs.GoBtn.Label", Texts::LetsGo);
    setText("HeroRecruiCanvs.RecruitCanvs.CashCanvs.OnceCanvs.FreeLabel", Texts::Free);
}

void HeroFrame_Recruit::_initData() {
    FormBase::_initData();
    m_tab = CreditTab;
    m_caller = nullptr;
    m_lock.release();
    m_drewLimited = false;
    m_wasFree = player().IsHeroRecruitFree();
    // The bell's guide shows how a hero arrives, and not an item.
    if (StepManager::Instance()->IsRunning(Guide::HeroAltar)) player().heroesAsItems = 0;
    openWantedTab();
    _updateCreateMethodBtn();
    showMenu();
    RequestHeroACInfo();
}

void HeroFrame_Recruit::Close(bool animated) {
    if (!IsShow()) return;
    FormBase::Close(animated);
    m_wanted = CreditTab;
    // Removes the limited offer's icon over the bell if the cards don't suffice for another draw. If a usual
    // hero is free, or was when the window opened, the icon stays until the player has drawn from the offer.
    HeroRecruits::Offer& offer = recruits().limited;
    if ((m_wasFree || player().IsHeroRecruitFree()) && !m_drewLimited) return;
    if (offer.mark != HeroRecruits::Offer::Marked) return;
    if (itemsHeld(CallingCard) >= HeroRecruits::limitedOffer().cardsNeeded) return;
    offer.mark = HeroRecruits::Offer::Quiet;
    SceneManager::GetInstance()->GetSelfScene()->SetBuildingGainres(player().GetHeroAltar());
}

void HeroFrame_Recruit::_closeClickEvt(D_Control* control) {
    m_results.stopEffects();
    FormBase::_closeClickEvt(control);
    PayAlertFrame::Instance()->Close();
    City::refreshBar();
}

void HeroFrame_Recruit::_backClick(D_Control*) {
    if (BaseFrame* caller = m_caller) return caller->ShowFrame();
    showMenu();
}

void HeroFrame_Recruit::showMenu() {
    if (!layout()) return;
    m_results.close();
    for (const char* part : {"RecruitCanvsMenu", "TabCanvs"}) show(part);
    show("BackImg", false);
    _updateRecruitTabImg();
    showBalance();
    Refresh();
}

void HeroFrame_Recruit::showResults(RecruitDraw draw) {
    for (const char* part : {"RecruitCanvsMenu", "TabCanvs"}) show(part, false);
    show("BackImg");
    m_results.open(draw);
    Refresh();
}

void HeroFrame_Recruit::Refresh() {
    if (!IsShow()) return;
    StepManager::Instance()->checkStep(true);
    m_results.showRibbons();
    refreshButtons();  // heroes may have arrived behind another window
}

void HeroFrame_Recruit::UpdateRecruitHonorValue() {
    if (layout()) m_results.showRibbons();
}

// --- The new heroes

// All draws for sparks have the page of `DrawOne`.
void HeroFrame_Recruit::RespRecruitHero(const std::vector<NewHero>& heroes) {
    const bool forRibbons = m_results.isOpen() && m_results.draw() == DrawForRibbons;
    showNewHeroes(forRibbons ? DrawForRibbons : DrawOne, heroes);
}

void HeroFrame_Recruit::RespHeroACGet(const std::vector<NewHero>& heroes) {
    // If a draw gives only one hero, further rewards aren't shown.
    const bool single = HeroRecruits::limitedOffer().heroes == 1;
    showNewHeroes(DrawForCards, single && heroes.size() > 1 ? std::vector{heroes.front()} : heroes);
}

void HeroFrame_Recruit::RespHeroLotteryGet(const std::vector<NewHero>& heroes) {
    showNewHeroes(DrawTen, heroes);
}

void HeroFrame_Recruit::showNewHeroes(RecruitDraw draw, const std::vector<NewHero>& heroes) {
    m_lock.release();
    if (!IsShow()) return;
    showResults(draw);
    m_results.showHeroes(heroes);
}

void HeroFrame_Recruit::GuideRecruitHero() {
    constexpr uint16_t everyonesFirst = MartaRye;
    if (!IsShow() || !player().IsHaveHeroByBaseID(everyonesFirst)) return;
    showResults(DrawOne);
    m_results.showHeroes({{everyonesFirst}});
    AudioManager::Instance()->PlayEffect(HeroCameSound);
}

// --- Tabs

std::vector<RecruitTab> HeroFrame_Recruit::tabs() const {
    std::vector<RecruitTab> tabs{CreditTab, ChipTab, ManualTab, HonorTab};
    // The special offers are first. While a guide runs, they are left out, since it points at the other tabs.
    if (StepManager::Instance()->IsRunning()) return tabs;
    if (recruits().limited.open) tabs.insert(tabs.begin(), LimitedTab);
    if (recruits().lottery.open) tabs.insert(tabs.begin(), LotteryTab);
    return tabs;
}

// Chooses the tab for which the player has opened the window. A special offer's tab may appear only later.
void HeroFrame_Recruit::openWantedTab() {
    const std::vector<RecruitTab> open = tabs();
    if (m_wanted == CreditTab || !std::ranges::count(open, m_wanted)) return;
    m_tab = std::exchange(m_wanted, CreditTab);
}

void HeroFrame_Recruit::InitTabAndMenu() {
    if (!IsShow() || m_results.isOpen()) return;
    openWantedTab();
    _updateRecruitTabImg();
    showBalance();
    GuideFrameHeroAltar::Instance()->RefreshHeroRecruitMenu();
}

void HeroFrame_Recruit::_updateRecruitTabImg() {
    const std::vector<RecruitTab> open = tabs();
    // The offer of the open tab may have ended.
    if (!std::ranges::count(open, m_tab)) m_tab = CreditTab;
    m_tabs->Build(int(open.size()));
    for (int i = 0; i < m_tabs->Count(); ++i) {
        const RecruitTab tab = open[size_t(i)];
        auto* item = m_tabs->Data(i)->Find<D_Canvas>("ItemCanvas");
        onClick(item, &HeroFrame_Recruit::_TabEvt);
        item->setTag(tab);
        const auto look = [item](const char* picture, const std::string& name) {
            item->Find<D_Image>("Img")->SetImage(picture);
            item->Find<D_Label>("GainsLabel")->SetText(name);
        };
        switch (tab) {
            case LotteryTab:
                look("ui/res/hero/hero_RecuritLottery.png", text(HeroRecruits::lotteryOffer().name));
                break;
            case LimitedTab:
                look("ui/res/hero/hero_RecuritLimit.png", text(HeroRecruits::limitedOffer().name));
                break;
            case CreditTab: look("icon/Assemble/credit.png", GetTextInfo(TextRing)); break;
            case ChipTab: look("icon/Assemble/Fragment.png", GetTextInfo(TextKeepsakes)); break;
            case ManualTab: look("icon/Assemble/HeroStone.png", GetTextInfo(TextManual)); break;
            case HonorTab: look("icon/Assemble/Honour.png", GetTextInfo(TextRibbons)); break;
        }
        item->Find("BkSelImg")->setVisible(tab == m_tab);
    }
    _updateRecruitMenuImg();
}

void HeroFrame_Recruit::_TabEvt(D_Control* tab) {
    if (m_lock.isTaken()) return;
    m_tab = RecruitTab(tab->getTag());
    m_wanted = CreditTab;
    for (int i = 0; i < m_tabs->Count(); ++i) {
        auto* item = m_tabs->Data(i)->Find<D_Canvas>("ItemCanvas");
        item->Find("BkSelImg")->setVisible(item->getTag() == m_tab);
    }
    _updateRecruitMenuImg();
}

// --- Cards

std::vector<HeroFrame_Recruit::Card> HeroFrame_Recruit::cards() const {
    // Each picture exists twice: for heroes, and for heroes as items.
    const auto picture = [](const char* name, const std::string& suffix = "") {
        return formatText("ui/res/hero/hero_%s_%d%s.png", name, int(asItems()), suffix);
    };
    switch (m_tab) {
        case LimitedTab: {
            const auto offer = HeroRecruits::limitedOffer();
            return {{.picture = picture("limit", formatText("_%d", offer.picture)),
                     .name = text(offer.name),
                     .title = text(offer.title),
                     .draw = DrawForCards}};
        }
        case LotteryTab: {
            const auto offer = HeroRecruits::lotteryOffer();
            return {{.picture = picture("lottery"),
                     .name = text(offer.name),
                     .title = text(offer.title),
                     .draw = DrawTen}};
        }
        case CreditTab:
            return {{.picture = picture("once"),
                     .name = GetTextInfo(TextOneHero),
                     .title = GetTextInfo(asItems() ? TextRingOnceWrapped : TextRingOnce),
                     .draw = DrawOne},
                    {.picture = picture("mul"),
                     .name = GetTextInfo(TextThreeHeroes),
                     .title = GetTextInfo(asItems() ? TextRingThreeTimesWrapped : TextRingThreeTimes),
                     .draw = DrawThree}};
        case ChipTab: return {{.picture = picture("clip"), .title = GetTextInfo(TextKeepsakes)}};
        case ManualTab: return {{.picture = picture("card"), .title = GetTextInfo(TextManual)}};
        case HonorTab:
            return {{.picture = picture("honor"), .title = GetTextInfo(TextRibbons), .draw = DrawForRibbons}};
    }
    return {};
}

void HeroFrame_Recruit::_updateRecruitMenuImg() {
    const std::vector<Card> all = cards();
    constexpr int mostCards = 2;
    constexpr float startOfTwo = -28, startOfOne = 166;  // a single card is centred
    m_cards->Build(mostCards);
    placeFromStart(m_cards, all.size() > 1 ? startOfTwo : startOfOne);
    for (int i = 0; i < m_cards->Count(); ++i) {
        auto* item = m_cards->Data(i)->Find<D_Canvas>("ItemCanvas");
        item->setVisible(size_t(i) < all.size());
        if (size_t(i) >= all.size()) continue;
        onClick(item, &HeroFrame_Recruit::_cardClick);
        item->setTag(i);
        item->Show("BestImg", i > 0);
        showCard(item, all[size_t(i)]);
        item->SetTouchEnable(!m_lock.isTaken());
        for (const char* button : {"CashCanvs", "BtnFreeCanvs"})
            item->Find(button)->SetGray(m_lock.isTaken());  // until the heroes arrive
    }
    showTimes();
}

void HeroFrame_Recruit::showCard(D_Canvas* item, const Card& card) {
    item->Find<D_Image>("ImgCanvs.Img")->SetImage(card.picture);
    item->Find<D_Label>("ImgCanvs.GainsLabel")->SetText(card.name);
    item->Find<D_Label>("TitleCanvs.Label")->SetText(card.title);
    item->Show("CashCanvs", card.draw.has_value());
    if (card.draw) {
        const RecruitOffer offer = recruitOffer(*card.draw);
        auto* price = item->Find<D_Canvas>("CashCanvs");
        price->SetText("Label", std::to_string(offer.price));
        price->Find<D_Label>("Label")->SetColor(offer.held < offer.price ? Red : White);
        price->SetPicture("CashImg", offer.coin);
    }
    // Hidden until `showTimes` shows them on the cards that need them.
    item->Find<D_Label>("BtnFreeCanvs.Label")->SetTextId(Texts::Free);
    item->Find("BtnFreeCanvs")->setVisible(false);
    item->Find<D_Label>("FreeTimeLabel")->SetText("");
    item->Show("GoCanvs", !card.draw);
    item->SetText("GoCanvs.NoteLabel", m_tab == ChipTab ? GetTextInfo(TextForKeepsakes) : "");
    item->SetText("GoCanvs.Button.Label", Texts::LetsGo);
    const bool isSpecialOffer = m_tab == LimitedTab || m_tab == LotteryTab;
    D_Control* info = item->Find("InfoImg");
    info->setVisible(isSpecialOffer);
    onClick(info, &HeroFrame_Recruit::_infoClick);
}

void HeroFrame_Recruit::_cardClick(D_Control* item) {
    const Card card = cards()[size_t(item->getTag())];
    if (card.draw) return recruit(*card.draw);
    if (m_lock.isTaken()) return;
    if (m_tab == ChipTab)
        HeroClipFrame::Instance()->Show(this);
    else
        HeroManualFrame::Instance()->Show(ManualAll, nullptr);
}

// Updates the remaining times of the open tab's first card, and whether its hero is free.
void HeroFrame_Recruit::showTimes() {
    if (!m_cards->Count()) return;
    auto* card = m_cards->Data(0)->Find<D_Canvas>("ItemCanvas");
    auto* time = card->Find<D_Label>("FreeTimeLabel");
    if (m_tab == LimitedTab) time->SetText(remaining(TextClosesIn, recruits().limited.seconds));
    if (m_tab == LotteryTab) time->SetText(remaining(TextClosesIn, recruits().lottery.seconds));
    if (m_tab != CreditTab) return;
    const bool free = player().IsHeroRecruitFree();
    card->Find("BtnFreeCanvs")->setVisible(free);
    card->Find("CashCanvs")->setVisible(!free);
    time->SetText(free ? "" : remaining(Texts::FreeIn, player().GetHeroRecruitFreeTime()));
}

// Shows the player's receipts and calling cards.
void HeroFrame_Recruit::showBalance() {
    m_menu->Find<D_Label>("Best3Canvs.Label")
        ->SetText(std::to_string(GetPlayerRes(Resource::Receipts).value));
    auto* callingCards = m_menu->Find<D_Canvas>("HeroMoneyCanvs");
    callingCards->setVisible(recruits().limited.open ||
                             (recruits().lottery.open && HeroRecruits::lotteryTakesCards()));
    callingCards->Find<D_Label>("Label")->SetText(std::to_string(itemsHeld(CallingCard)));
    callingCards->Find("addImage")
        ->setVisible(recruits().limited.open && HeroRecruits::limitedOffer().product);
}

void HeroFrame_Recruit::Update() {
    if (!IsShow()) return;
    if (!m_results.isOpen()) {
        showTimes();
        showBalance();  // bought cards arrive a moment later
    } else if (!m_lock.isTaken()) {
        m_results.showButtons();
    }
}

void HeroFrame_Recruit::SetRecruitOneEnable(bool enabled) {
    if (enabled)
        m_lock.release();
    else
        void(m_lock.take());
}

void HeroFrame_Recruit::refreshButtons() {
    if (!IsShow()) return;
    if (!m_results.isOpen())
        _updateRecruitMenuImg();
    else if (m_lock.isTaken())
        m_results.disableButtons();
    else
        m_results.showButtons();
}

// --- The choice whether heroes arrive as items in the bag

bool HeroFrame_Recruit::asItems() { return HeroRecruits::asItems(); }

void HeroFrame_Recruit::_methodClick(D_Control*) {
    say(asItems() ? TextAsHeroes : TextAsItems);
    player().heroesAsItems = !asItems();
    SaveLocalFile();
    _updateCreateMethodBtn();
    _updateRecruitMenuImg();
}

void HeroFrame_Recruit::_updateCreateMethodBtn() {
    m_menu->Find<D_Image>("OptImg")->SetImage(asItems() ? "ui/res/hero/itemopt.png"
                                                        : "ui/res/hero/heroopt.png");
    m_menu->Find<D_Label>("OptLabel")->SetTextId(asItems() ? TextKeepsakes : Texts::Heroes);
    m_results.showMethod(asItems());
}

void HeroFrame_Recruit::_infoClick(D_Control*) {
    if (m_tab == LimitedTab) {
        const auto offer = HeroRecruits::limitedOffer();
        return SmashEggRewardFrame::Instance()->Show(Message::entries(offer.rewards, offer.rewardCount),
                                                     this);
    }
    NormalHelpFrame::Instance()->Show(this, HelpRecruit);
}

// Buys cards with real money, if the offer has a price in the store.
void HeroFrame_Recruit::_buyCardsClick(D_Control*) {
    if (HeroRecruits::limitedOffer().product)
        PayAlertFrame::Instance()->DoPay(PayCredits, 0, PayLimitedHero, {}, this);
}
