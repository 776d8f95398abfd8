#include "Classes/UI/Heroes/HeroFrame_Recruit.h"

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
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
#include "Classes/UI/Activity/SmashEggRewardFrame.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/InfoHelpFrame.h"
#include "Classes/UI/Guide/FirstGuides.h"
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
    TextHonorCount = 36541,
    TextNeedsPorch = 991494,
    TextForKeepsakes = 991495
};

HeroRecruits& recruits() { return *playerRecruits; }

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
    ChangeTab(RecruitMenu);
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
    find(m_tabCanvas, "TabCanvs");
    find(m_tabs, "TabCanvs.TabListBox");
    find(m_results, "HeroRecruiCanvs");
    find(m_board, "InfoLotteryCanvs");
    find(m_tiles, "InfoLotteryCanvs.HeroLotteryListBox");
    for (size_t i = 0; i < m_heroes.size(); ++i)
        find(m_heroes[i], "HeroRecruiCanvs.InfoCanvs.RecruitInfo_" + std::to_string(i + 1));
    onClick("BackImg", &HeroFrame_Recruit::_backClick);
    onClick("RecruitCanvsMenu.OptImg", &HeroFrame_Recruit::_methodClick);
    onClick("RecruitCanvsMenu.Best3Canvs.Image", &HeroFrame_Recruit::_IconClick, Silent);
    onClick("RecruitCanvsMenu.HeroMoneyCanvs.addImage", &HeroFrame_Recruit::_buyCardsClick);
    onClick("RecruitCanvsMenu.HeroMoneyCanvs.Image", [this] {
        ShowRewardPopInfo({RewardItem, CallingCard, itemsHeld(CallingCard)}, this);
    });
    onClick("HeroRecruiCanvs.HonorCanvs.Image", &HeroFrame_Recruit::_IconClick, Silent);
    for (const char* button :
         {"CashCanvs.OnceCanvs", "CashCanvs.MultCanvs", "CashCanvs.LimitCanvs", "HonorCanvs.HonorOnceCanvs"})
        onClick(m_results->Find(std::string("RecruitCanvs.") + button), &HeroFrame_Recruit::_againClick);
    onClick(m_board->Find("LotteryCanvs"), &HeroFrame_Recruit::_againClick);
    onClick("HeroRecruiCanvs.PorchCanvs.GoBtn", [this] { Porches::go(this); });
}

void HeroFrame_Recruit::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Recruit));
    m_results->Find<D_Label>("TipName")->SetTextId(TextAsItems);
    m_results->SetText("PorchCanvs.Label", TextNeedsPorch);
    m_results->SetText("PorchCanvs.GoBtn.Label", Texts::LetsGo);
    m_results->Find<D_Label>("RecruitCanvs.CashCanvs.OnceCanvs.FreeLabel")->SetTextId(Texts::Free);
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
    const std::vector<RecruitTab> open = tabs();
    if (std::find(open.begin(), open.end(), m_wanted) != open.end())
        m_tab = std::exchange(m_wanted, CreditTab);
    _updateCreateMethodBtn();
    ChangeTab(RecruitMenu);
    RequestHeroACInfo();
}

void HeroFrame_Recruit::Close(bool animated) {
    if (!IsShow()) return;
    FormBase::Close(animated);
    m_wanted = CreditTab;
    // Removes the icon over the bell, unless a hero is free, or the cards suffice for another draw.
    HeroRecruits::Offer& offer = recruits().limited;
    if ((m_wasFree || player().IsHeroRecruitFree()) && !m_drewLimited) return;
    if (offer.mark != HeroRecruits::Offer::Marked) return;
    if (itemsHeld(CallingCard) >= HeroRecruits::limitedOffer().cardsNeeded) return;
    offer.mark = HeroRecruits::Offer::Quiet;
    SceneManager::GetInstance()->GetSelfScene()->SetBuildingGainres(player().GetHeroAltar());
}

void HeroFrame_Recruit::_closeClickEvt(D_Control* control) {
    ClearLotteryEffect();
    FormBase::_closeClickEvt(control);
    PayAlertFrame::Instance()->Close();
    City::refreshBar();
}

void HeroFrame_Recruit::_backClick(D_Control*) {
    if (BaseFrame* caller = m_caller) return caller->ShowFrame();
    ChangeTab(RecruitMenu);
}

void HeroFrame_Recruit::ChangeTab(E_HeroFrameRecruitTab tab) {
    if (!layout()) return;
    m_view = tab;
    ClearLotteryEffect();
    m_menu->setVisible(tab == RecruitMenu);
    m_tabCanvas->setVisible(tab == RecruitMenu);
    m_board->setVisible(tab == RecruitBoard);
    m_results->setVisible(tab != RecruitMenu && tab != RecruitBoard);
    show("BackImg", tab != RecruitMenu);
    if (tab == RecruitMenu) {
        _updateRecruitTabImg();
        showBalance();
    } else {
        if (tab != RecruitBoard) emptyCards();
        showButtons();
    }
    Refresh();
}

void HeroFrame_Recruit::Refresh() {
    if (!IsShow()) return;
    StepManager::Instance()->checkStep(true);
    m_results->Find<D_Label>("HonorCanvs.CountLabel")
        ->SetText(formatText(GetTextInfo(TextHonorCount), int(recruits().honorRecruits),
                             heroCampTables().GetHeroDrawMaxHonorCount()));
    UpdateRecruitHonorValue();
}

void HeroFrame_Recruit::UpdateRecruitHonorValue() {
    if (layout() && m_results->isVisible())
        m_results->Find<D_Label>("HonorCanvs.Label")->SetText(std::to_string(player().GetHonorPoint()));
}

// --- Tabs

std::vector<HeroFrame_Recruit::RecruitTab> HeroFrame_Recruit::tabs() const {
    std::vector<RecruitTab> tabs{CreditTab, ChipTab, ManualTab, HonorTab};
    if (StepManager::Instance()->IsRunning()) return tabs;
    if (recruits().limited.open) tabs.insert(tabs.begin(), LimitedTab);
    if (recruits().lottery.open) tabs.insert(tabs.begin(), LotteryTab);
    return tabs;
}

void HeroFrame_Recruit::InitTabAndMenu() {
    if (!IsShow() || m_view != RecruitMenu) return;
    const std::vector<RecruitTab> open = tabs();
    if (std::find(open.begin(), open.end(), m_wanted) != open.end() && m_wanted != CreditTab)
        m_tab = std::exchange(m_wanted, CreditTab);
    _updateRecruitTabImg();
    showBalance();
    GuideFrameHeroAltar::Instance()->RefreshHeroRecruitMenu();
}

void HeroFrame_Recruit::_updateRecruitTabImg() {
    const std::vector<RecruitTab> open = tabs();
    // The offer of the open tab may have ended.
    if (std::find(open.begin(), open.end(), m_tab) == open.end()) m_tab = CreditTab;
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
    m_wanted = CreditTab;  // the tab for which the player came counts no more
    for (int i = 0; i < m_tabs->Count(); ++i) {
        auto* item = m_tabs->Data(i)->Find<D_Canvas>("ItemCanvas");
        item->Find("BkSelImg")->setVisible(item->getTag() == m_tab);
    }
    _updateRecruitMenuImg();
}

// --- Cards

std::vector<HeroFrame_Recruit::Card> HeroFrame_Recruit::cards() const {
    const auto picture = [](const char* name, const std::string& more = "") {
        return formatText("ui/res/hero/hero_%s_%d%s.png", name, int(asItems()), more);
    };
    const auto text = [](uint32_t id) { return GetTextInfo(id); };
    constexpr const char *sparks = "ui/res/cash.png.pvr.ccz", *card = "ui/res/hero_money.png",
                         *ribbons = "ui/res/main/main_honor.png";
    switch (m_tab) {
        case LimitedTab: {
            const auto offer = HeroRecruits::limitedOffer();
            return {{picture("limit", formatText("_%d", offer.picture)), ::text(offer.name),
                     ::text(offer.title), std::to_string(offer.cardsNeeded), card, itemsHeld(CallingCard)}};
        }
        case LotteryTab: {
            const auto offer = HeroRecruits::lotteryOffer();
            return {{picture("lottery"), ::text(offer.name), ::text(offer.title), std::to_string(offer.price),
                     HeroRecruits::lotteryTakesCards() ? card : sparks,
                     HeroRecruits::lotteryTakesCards() ? itemsHeld(CallingCard) : player().GetCredit()}};
        }
        case CreditTab:
            return {{picture("once"), text(TextOneHero), text(asItems() ? TextRingOnceWrapped : TextRingOnce),
                     std::to_string(HeroRecruits::creditPrice(1)), sparks, player().GetCredit()},
                    {picture("mul"), text(TextThreeHeroes),
                     text(asItems() ? TextRingThreeTimesWrapped : TextRingThreeTimes),
                     std::to_string(HeroRecruits::creditPrice(3)), sparks, player().GetCredit()}};
        case ChipTab: return {{picture("clip"), "", text(TextKeepsakes), "", ""}};
        case ManualTab: return {{picture("card"), "", text(TextManual), "", ""}};
        default: break;
    }
    const int price = recruits().honorPrice();
    return {{picture("honor"), "", text(TextRibbons),
             std::to_string(price < 0 ? heroCampTables().GetHeroDrawMaxHonor() : price), ribbons,
             int64_t(player().GetHonorPoint())}};
}

void HeroFrame_Recruit::_updateRecruitMenuImg() {
    const std::vector<Card> all = cards();
    m_cards->Build(2);
    placeFromStart(m_cards, all.size() > 1 ? -28 : 166);  // a single card is centred
    for (int i = 0; i < m_cards->Count(); ++i) {
        auto* item = m_cards->Data(i)->Find<D_Canvas>("ItemCanvas");
        item->setVisible(size_t(i) < all.size());
        if (size_t(i) >= all.size()) continue;
        const Card& card = all[size_t(i)];
        onClick(item, &HeroFrame_Recruit::_RecruitEvt);
        item->setTag(i);
        item->Show("BestImg", i > 0);
        item->Find<D_Image>("ImgCanvs.Img")->SetImage(card.picture);
        item->Find<D_Label>("ImgCanvs.GainsLabel")->SetText(card.name);
        item->Find<D_Label>("TitleCanvs.Label")->SetText(card.title);
        auto* price = item->Find<D_Canvas>("CashCanvs");
        price->setVisible(!card.price.empty());
        price->Find<D_Label>("Label")->SetText(card.price);
        price->Find<D_Label>("Label")->SetColor(std::atoll(card.price.c_str()) > card.held ? Red : White);
        if (!card.coin.empty()) price->Find<D_Image>("CashImg")->SetImage(card.coin);
        item->Find<D_Label>("BtnFreeCanvs.Label")->SetTextId(Texts::Free);
        item->Find("BtnFreeCanvs")->setVisible(false);
        item->Show("GoCanvs", card.price.empty());
        item->SetText("GoCanvs.NoteLabel", m_tab == ChipTab ? GetTextInfo(TextForKeepsakes) : "");
        item->SetText("GoCanvs.Button.Label", Texts::LetsGo);
        item->Find<D_Label>("FreeTimeLabel")->SetText("");
        D_Control* info = item->Find("InfoImg");
        info->setVisible(m_tab < CreditTab);
        onClick(info, &HeroFrame_Recruit::_infoClick);
    }
    showTimes();
}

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

void HeroFrame_Recruit::showBalance() {
    m_menu->Find<D_Label>("Best3Canvs.Label")
        ->SetText(std::to_string(GetPlayerRes(Resource::Receipts).value));
    auto* cards = m_menu->Find<D_Canvas>("HeroMoneyCanvs");
    cards->setVisible(recruits().limited.open ||
                      (recruits().lottery.open && HeroRecruits::lotteryTakesCards()));
    cards->Find<D_Label>("Label")->SetText(std::to_string(itemsHeld(CallingCard)));
    cards->Find("addImage")->setVisible(recruits().limited.open && HeroRecruits::limitedOffer().product);
}

void HeroFrame_Recruit::Update() {
    if (!IsShow()) return;
    if (m_view == RecruitMenu) {
        showTimes();
        showBalance();  // bought cards arrive a moment later
    } else if (!m_lock.isTaken()) {
        showButtons();
    }
}

void HeroFrame_Recruit::SetRecruitOneEnable(bool enabled) {
    enabled ? m_lock.release() : void(m_lock.take());
}

// --- The choice whether heroes arrive as items in the bag

bool HeroFrame_Recruit::asItems() { return player().heroesAsItems != 0; }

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
    m_results->Show("TipName", asItems());
    // The buttons for more draws are in the quiet colour, since the player should first look at the new
    // heroes.
    const char* button = asItems() ? "ui/base/button_danger.png" : "ui/base/button_quiet.png";
    for (const char* draw :
         {"HeroRecruiCanvs.RecruitCanvs.CashCanvs.OnceCanvs",
          "HeroRecruiCanvs.RecruitCanvs.CashCanvs.MultCanvs",
          "HeroRecruiCanvs.RecruitCanvs.HonorCanvs.HonorOnceCanvs", "InfoLotteryCanvs.LotteryCanvs"})
        get<D_Image>(std::string(draw) + ".BkImg")->SetBackground(ImgFile, button);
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
