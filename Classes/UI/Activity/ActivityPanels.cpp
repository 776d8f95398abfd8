#include "Classes/UI/Activity/ActivityPanels.h"

#include <algorithm>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Activity/Activities.h"
#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/base/Ways.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Activity/ActivityExFrame.h"
#include "Classes/UI/Activity/BingoFrame.h"
#include "Classes/UI/Activity/LuckMallFrame.h"
#include "Classes/UI/Activity/SmashEggFrame.h"
#include "Classes/UI/Activity/TreasureFrame.h"
#include "Classes/UI/Activity/TruntableFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Gifts/GiftBagFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextSpinsLeft = 1903,
    TextEggsLeft = 1909,
    TextSquaresLeft = 1911,
    TextBank = 1914,
    TextSaved = 1916,
    TextNotForSale = 1917,
    TextEmptied = 1918,
    TextLevel = 1927,
    TextUnderCards = 1928,
    TextOneCard = 1929,
    TextDrawn = 1931,
    TextChoose = 1932,
    TextNow = 1933,  // the errands follow it by their numbers
    TextNewDraws = 1942,
    TextOneOf = 34936
};

ActivityExFrame& page() { return *ActivityExFrame::Instance(); }

// Title and text of a record that has them; what a turn costs, if it costs coins.
template <class Info>
std::optional<ActivityPanel::Caption> captionOf(int mark) {
    const auto info = activities->get<Info>(mark);
    if (!info) return {};
    ActivityPanel::Caption caption{text(info->title), text(info->about)};
    if constexpr (requires { info->price; })
        if constexpr (std::is_integral_v<decltype(info->price)>) caption.price = info->price;
    return caption;
}

// "Reward_1", "Reward_2", …
void showList(D_Canvas* cells, std::span<const AC_Reward_Info> rewards) {
    showRewards(cells, goodsOf(rewards), &page());
}

// --- A card with a way in

class CardPanel : public ActivityPanel {
public:
    using ActivityPanel::attach;
    CardPanel(std::optional<Caption> (*caption)(int), ActivityGameFrame* (*screen)(), uint32_t turns = 0)
        : m_caption(caption), m_screen(screen), m_turns(turns) {}

    std::optional<Caption> caption(int mark) const override { return m_caption(mark); }
    void setText() override { m_canvas->SetText("Btn.Label", Texts::LetsGo); }
    void show(int, const Caption& caption, bool) override {
        m_canvas->SetText("Content", caption.about);
        m_canvas->Show("Num", m_turns && caption.price > 0);
        if (m_turns && caption.price > 0)
            m_canvas->SetText("Num", formatText(GetTextInfo(m_turns), activities->coins() / caption.price));
    }
    bool open(int mark) override {
        if (!m_caption(mark)) return false;
        page().Close();
        m_screen()->Show(mark);
        return true;
    }

private:
    std::optional<Caption> (*m_caption)(int);
    ActivityGameFrame* (*m_screen)();
    uint32_t m_turns;
};

std::optional<ActivityPanel::Caption> captionOfTreasure(int mark) {
    if (!activities->get<MSG_RESP_AC_TAG_TREASURE_INFO>(mark)) return {};
    return captionOf<MSG_RESP_AC_TAG_TREASURE_TEXT>(mark);
}

template <class Screen>
ActivityGameFrame* screen() {
    return Screen::Instance();
}

// --- Errands of heroes

class HeroPanel : public ActivityPanel {
    using Info = MSG_RESP_AC_TAG_HERO_INFO;

public:
    std::optional<Caption> caption(int mark) const override { return captionOf<Info>(mark); }
    void attach(ActivityExFrame& screen, D_Canvas* canvas) override {
        ActivityPanel::attach(screen, canvas);
        m_list = canvas->Find<D_ListBox>("ListBox");
    }
    void show(int mark, const Caption& caption, bool reset) override;
    static void gained(const MSG_RESP_AC_HERO_GAIN& m);

private:
    void take(int mark, int errand);
    D_ListBox* m_list = nullptr;
};

void HeroPanel::show(int mark, const Caption& caption, bool reset) {
    const auto info = activities->get<Info>(mark);
    const auto errands = Message::entries(info->errands, info->count);
    m_canvas->SetText("Content", caption.about);
    if (reset || m_list->Count() != int(errands.size())) m_list->Build(int(errands.size()));
    for (int i = 0; i < m_list->Count(); ++i) {
        const HeroErrand& errand = errands[size_t(i)];
        auto* row = m_list->Data(i)->Find<D_Canvas>("ItemCanvas");
        const T_HeroInfo* hero = heroTables().GetHeroInfo(errand.hero);
        row->SetText("Name", hero ? GetTextInfo(uint32_t(hero->NameID)) : "");
        row->Show("ImgHero", hero);
        if (hero) row->SetPicture("ImgHero", hero->Icon_s);
        showList(row->Find<D_Canvas>("Rewards"), Message::entries(errand.rewards, errand.rewardCount));
        row->SetText("Num", formatText("%d/%d", std::min(errand.progress, errand.target), errand.target));
        row->Show("Btn", errand.reached);
        row->SetText("Btn.Label", errand.taken ? Texts::Taken : Texts::TakeIt);
        row->Find("Btn")->RemoveAllEvent();
        onTap(row->Find("Btn"), &page(), [this, mark, id = errand.id] { take(mark, id); });
        row->Enable("Btn", !errand.taken);
    }
}

void HeroPanel::take(int mark, int id) {
    const auto info = activities->get<Info>(mark);
    if (info && std::ranges::count(Message::entries(info->errands, info->count), id, &HeroErrand::id) &&
        playerMail->ChecktGoodsEmailCount())
        RequestAcHeroGain(uint8_t(mark), uint8_t(id));
}

void HeroPanel::gained(const MSG_RESP_AC_HERO_GAIN& m) {
    using Reply = MSG_RESP_AC_HERO_GAIN;
    if (m.result == ActivityOver || m.result == ActivityGone) return page().Close();
    if (m.result == Reply::MailFull) Mail::sayFull();
    if (m.result != ActivityDone) return;
    page().SetHitFlag(ActivityEntry, m.mark, m.seen);
    int row = -1;
    AC_Reward_Info won[5] = {};
    int count = 0;
    activities->change<Info>(m.mark, [&](Info& info) {
        for (int i = 0; i < std::min<int>(info.count, std::size(info.errands)); ++i) {
            if (info.errands[i].id != m.errand) continue;
            info.errands[i].taken = 1;
            row = i;
            std::ranges::copy(info.errands[i].rewards, won);
            count = info.errands[i].rewardCount;
        }
    });
    page().recordChanged(m.mark);
    if (!page().isChosen(m.mark) || row < 0) return;
    auto* list = page().get<D_ListBox>("RightCanvas.ContentCanvas.HeroCanvas.ListBox");
    if (row >= list->Count()) return;
    std::vector<RewardFlights::Flight> flights;
    for (const AC_Reward_Info& reward : Message::entries(won, count))
        flights.push_back(
            {list->Data(row)->Find(formatText("ItemCanvas.Rewards.Reward_%d", int(flights.size()) + 1)),
             goodsOf(reward)});
    page().fly(flights);
}

// --- Games with a second page

class TwoPages : public ActivityPanel {
public:
    void attach(ActivityExFrame& screen, D_Canvas* canvas) override {
        ActivityPanel::attach(screen, canvas);
        m_list = canvas->Find<D_ListBox>("ListCanvas.ListBox");
        onTap(canvas->Find("MainCanvas.BtnMore"), &screen, [this] { turn(true); });
    }
    void back() override { turn(false); }

protected:
    virtual void fill(int mark) = 0;  // the second page, whenever it opens
    virtual uint32_t title() const = 0;
    void begin() { turn(false); }
    void turn(bool second) {
        const int mark = activities->selectedMark;
        m_canvas->Show("MainCanvas", !second);
        m_canvas->Show("ListCanvas", second);
        page().showInfoButton(!second);
        page().showBack(second);
        const auto first = caption(mark);
        page().setTitle(second ? GetTextInfo(title()) : first ? first->title : "");
        if (second) fill(mark);
    }
    D_ListBox* m_list = nullptr;
};

// --- The savings bank

class SavingBankPanel : public TwoPages {
    using Info = MSG_RESP_AC_TAG_SAVINGBANK_INFO;
    static constexpr int Rewards = 6;

public:
    std::optional<Caption> caption(int mark) const override { return captionOf<Info>(mark); }
    void attach(ActivityExFrame& screen, D_Canvas* canvas) override {
        TwoPages::attach(screen, canvas);
        onTap(canvas->Find("MainCanvas.Btn"), &screen, [this] { tap(); });
    }
    void setText() override { m_canvas->SetText("MainCanvas.Label", TextLevel); }
    void show(int mark, const Caption& caption, bool reset) override;
    static void gained(const MSG_RESP_AC_SAVINGBANK_GAIN& m);
    static void stateChanged(const MSG_RESP_AC_SAVINGBANK_UPDATESTATUS& m);

protected:
    void fill(int mark) override;
    uint32_t title() const override { return TextLevel; }

private:
    void tap();
    static std::string picture(int number, int level = 0) {
        return level ? formatText("ui/res/ActivityEx/saving_%d_%d.png", number, level)
                     : formatText("ui/res/ActivityEx/saving_%d.png", number);
    }
};

void SavingBankPanel::show(int mark, const Caption& caption, bool reset) {
    if (reset) begin();
    const Info info = *activities->get<Info>(mark);
    auto* main = m_canvas->Find<D_Canvas>("MainCanvas");
    main->SetText("Content", caption.about);
    main->SetText("Num", formatText(GetTextInfo(TextSaved), info.saved, info.capacity));
    main->SetText("TipLabel", text(info.tip));
    main->SetPicture("Img", picture(info.picture));
    main->Show("FillImg", info.saved);
    const double part = info.capacity ? double(info.saved) * 3 / info.capacity : 3;
    main->SetPicture("FillImg", picture(info.picture, std::clamp(int(part), 1, 3)));
    std::string label = GetTextInfo(info.state == Info::Taken ? Texts::Collected : TextBank);
    if (info.state == Info::NotForSale || info.state == Info::ForSale)
        label = GiftBagFrame::fullPrice(info.currency, info.price);
    main->SetText("Btn.Label", label);
    main->Find("Btn")->SetGray(info.state == Info::NotForSale || info.state == Info::Taken);
    showList(main->Find<D_Canvas>("Rewards"),
             Message::entries(info.rewards, std::min<int>(info.rewardCount, Rewards)));
}

void SavingBankPanel::fill(int mark) {
    const auto all = activities->get<MSG_RESP_AC_TAG_SAVINGBANK_REWARD_INFO>(mark);
    m_list->Build(all ? std::min<int>(all->count, std::size(all->levels)) : 0);
    for (int i = 0; i < m_list->Count(); ++i) {
        const auto& level = all->levels[i];
        auto* row = m_list->Data(i)->Find<D_Canvas>("ItemCanvas");
        row->SetText("Num", std::to_string(level.amount));
        row->SetPicture("Img", picture(level.picture));
        row->SetPicture("FillImg", picture(level.picture, 3));
        row->Show("Bkg", level.id == all->current);
        showList(row->Find<D_Canvas>("Rewards"), Message::entries(level.rewards, level.rewardCount));
    }
}

void SavingBankPanel::tap() {
    const auto info = activities->get<Info>(activities->selectedMark);
    if (!info) return;
    switch (info->state) {
        case Info::NotForSale: return say(TextNotForSale);
        case Info::ForSale: return PlatformImpl::getInstance()->BuyItem(int(info->product), ownId());
        case Info::Ready:
            if (playerMail->ChecktGoodsEmailCount()) RequestAcSavingBankGain(info->mark);
            return;
        default: return say(TextEmptied);
    }
}

void SavingBankPanel::gained(const MSG_RESP_AC_SAVINGBANK_GAIN& m) {
    using Reply = MSG_RESP_AC_SAVINGBANK_GAIN;
    if (m.result == ActivityOver || m.result == ActivityGone) return page().Close();
    if (m.result == Reply::MailFull) return Mail::sayFull();
    page().SetHitFlag(ActivityEntry, m.mark, m.seen);
    activities->change<Info>(m.mark, [&](Info& info) {
        info.state = m.state;
        if (m.state == Info::Taken) return;
        info.picture = m.picture;
        info.saved = m.saved;
        info.capacity = m.capacity;
        info.price = m.price;
        info.product = m.product;
        info.rewardCount = std::min<uint8_t>(m.rewardCount, std::size(info.rewards));
        std::copy_n(m.rewards, info.rewardCount, info.rewards);
    });
    page().recordChanged(m.mark);
    if (!page().isChosen(m.mark) || (m.result != ActivityDone && m.result != Reply::AlsoDone)) return;
    std::vector<RewardFlights::Flight> flights;
    for (const AC_Reward_Info& reward : Message::entries(m.gained, std::min<int>(m.gainedCount, Rewards)))
        flights.push_back(
            {page().get(formatText("RightCanvas.ContentCanvas.SavingBankCanvas.MainCanvas.Rewards.Reward_%d",
                                   int(flights.size()) + 1)),
             goodsOf(reward)});
    page().fly(flights);
}

void SavingBankPanel::stateChanged(const MSG_RESP_AC_SAVINGBANK_UPDATESTATUS& m) {
    page().SetHitFlag(ActivityEntry, m.mark, m.seen);
    activities->change<Info>(m.mark, [&](Info& info) { info.state = m.state; });
    page().recordChanged(m.mark);
}

// --- The free lottery

class FreeLotteryPanel : public TwoPages {
    using Info = MSG_RESP_AC_TAG_FREELOTTERY_INFO;
    static constexpr int Cards = 3, Errands = 6;
    static constexpr size_t InRow = 6;

public:
    std::optional<Caption> caption(int mark) const override { return captionOf<Info>(mark); }
    void attach(ActivityExFrame& screen, D_Canvas* canvas) override;
    void setText() override;
    void show(int mark, const Caption& caption, bool reset) override;
    void tick(int mark) override;
    static void turned(const MSG_RESP_AC_FREELOTTERY_GET& m);
    static void gained(const MSG_RESP_AC_FREELOTTERY_GAIN& m);

protected:
    void fill(int mark) override;
    uint32_t title() const override { return TextUnderCards; }

private:
    void turnCard(int card);
    void goOn();
    static void enableButtons(D_Canvas* main, bool on);
};

void FreeLotteryPanel::attach(ActivityExFrame& screen, D_Canvas* canvas) {
    TwoPages::attach(screen, canvas);
    for (int card = 1; card <= Cards; ++card)
        onTap(canvas->Find(formatText("MainCanvas.Item_%d", card)), &screen,
              [this, card] { turnCard(card); });
    onTap(canvas->Find("MainCanvas.BtnCanvas.Btn_1"), &screen,
          [] { AlertFrame::Instance()->Show(AlertTakePrize, {activities->selectedMark}, &page()); });
    onTap(canvas->Find("MainCanvas.BtnCanvas.Btn_2"), &screen, [this] { goOn(); });
}

void FreeLotteryPanel::setText() {
    m_canvas->SetText("ListCanvas.TipLabel", TextOneOf);
    auto* main = m_canvas->Find<D_Canvas>("MainCanvas");
    main->SetText("BtnMore.Label", Texts::AllPrizes);
    main->SetText("TipCanvas.Tip", TextChoose);
    main->SetText("CDCanvas.Tip", TextNewDraws);
    main->SetText("BtnCanvas.Btn_1.Label", Texts::Take);
    main->SetText("BtnCanvas.Tip_1", TextNow);
}

void FreeLotteryPanel::show(int mark, const Caption& caption, bool reset) {
    if (reset) begin();
    const Info info = *activities->get<Info>(mark);
    auto* main = m_canvas->Find<D_Canvas>("MainCanvas");
    enableButtons(main, true);
    main->SetText("Content", caption.about);
    main->Show("TipCanvas", !info.card);
    main->Show("TipCanvas.Tip", info.drawn < info.draws);
    main->Show("BtnCanvas", info.card);
    main->SetText("TipCanvas.Num", formatText(GetTextInfo(TextDrawn), info.drawn, info.draws));
    main->Show("CDCanvas", !info.card && activities->GetAcTime(-mark) > 0);
    main->SetText("BtnCanvas.Btn_2.Label", info.progress < info.target ? Texts::LetsGo : Texts::Take);
    const bool known = info.errand >= 1 && info.errand <= Errands;
    main->SetText("BtnCanvas.Tip_2",
                  known ? formatText(GetTextInfo(uint32_t(TextNow + info.errand)), info.target,
                                     std::min(info.progress, info.target), info.target)
                        : "");
    for (int card = 1; card <= Cards; ++card) {
        auto* canvas = main->Find<D_Canvas>(formatText("Item_%d", card));
        const bool isOpen = card == info.card;
        canvas->SetPicture("Bkg", isOpen ? "ui/res/FreeLottery/item_n.png" : "ui/res/FreeLottery/item_x.png");
        auto* prize = canvas->Find<D_Canvas>("Item");
        if (isOpen) showReward(prize, goodsOf(info.prize), &page());
        prize->setVisible(isOpen);
    }
}

void FreeLotteryPanel::enableButtons(D_Canvas* main, bool on) {
    for (const char* button : {"BtnCanvas.Btn_1", "BtnCanvas.Btn_2", "BtnMore"}) main->Enable(button, on);
}

void FreeLotteryPanel::fill(int mark) {
    const auto all = activities->get<MSG_RESP_AC_TAG_FREELOTTERY_REWARD>(mark);
    const auto prizes = all ? Message::entries(all->rewards, all->count) : std::span<const AC_Reward_Info>();
    m_list->Build(int((prizes.size() + InRow - 1) / InRow));
    for (int row = 0; row < m_list->Count(); ++row)
        for (size_t i = 0; i < InRow; ++i) {
            const size_t at = size_t(row) * InRow + i;
            auto* cell = m_list->Data(row)->Find<D_Canvas>(formatText("CanvasItem_%d", int(i) + 1));
            cell->setVisible(at < prizes.size());
            if (at >= prizes.size()) continue;
            cell->Show("Bkg", prizes[at].mark == 1);
            showReward(cell->Find<D_Canvas>("Reward"), goodsOf(prizes[at]), &page());
        }
}

void FreeLotteryPanel::tick(int mark) {
    const double left = activities->GetAcTime(-mark);
    m_canvas->SetText("MainCanvas.CDCanvas.Time", activityTime(left));
    if (left > 0) return;
    m_canvas->Show("MainCanvas.CDCanvas", false);
    // The break may have ended while he read something else.
    bool used = false;
    activities->change<Info>(mark, [&](Info& info) {
        used = !info.card && info.drawn >= info.draws && info.draws;
        if (used) info.drawn = 0;
    });
    if (used) page().recordChanged(mark);
}

void FreeLotteryPanel::turnCard(int card) {
    const auto info = activities->get<Info>(activities->selectedMark);
    if (!info || card == info->card) return;
    if (info->card) return say(TextOneCard);
    if (info->drawn < info->draws) RequestAcFreeLotteryGet(info->mark, uint8_t(card));
}

// Takes the prize, once the errand is done.
void FreeLotteryPanel::goOn() {
    const auto info = activities->get<Info>(activities->selectedMark);
    if (!info) return;
    if (info->progress >= info->target) return RequestAcFreeLotteryGain(info->mark, true);
    Ways::go(Door::FreeLottery, info->errand, {}, &page());
}

void FreeLotteryPanel::turned(const MSG_RESP_AC_FREELOTTERY_GET& m) {
    using Reply = MSG_RESP_AC_FREELOTTERY_GET;
    if (m.result == ActivityOver || m.result == ActivityGone || m.result == Reply::Vanished)
        return page().Close();
    if (m.result != ActivityDone || !activities->get<Info>(m.mark)) return;
    page().SetHitFlag(ActivityEntry, m.mark, m.seen);
    activities->SetAcTime(-int(m.mark), m.nextDraws);
    activities->change<Info>(m.mark, [&](Info& info) {
        info.nextDraws = m.nextDraws;
        info.prize = m.prize;
        info.drawn = m.drawn;
        info.draws = m.draws;
        info.card = m.card;
        info.errand = m.errand;
        info.progress = m.progress;
        info.target = m.target;
    });
    page().recordChanged(m.mark);
}

void FreeLotteryPanel::gained(const MSG_RESP_AC_FREELOTTERY_GAIN& m) {
    using Reply = MSG_RESP_AC_FREELOTTERY_GAIN;
    if (m.result == ActivityOver || m.result == ActivityGone) return page().Close();
    if (m.result == Reply::MailFull) return Mail::sayFull();
    page().SetHitFlag(ActivityEntry, m.mark, m.seen);
    int card = 0;
    activities->change<Info>(m.mark, [&](Info& info) {
        card = std::exchange(info.card, 0);
        info.nextDraws = m.nextDraws;
        info.prize = m.prize;
        info.drawn = m.drawn;
        info.draws = m.draws;
        activities->SetAcTime(-int(m.mark), m.nextDraws);
    });
    const bool won = m.result == ActivityDone || m.result == Reply::AlsoDone;
    if (!won || card < 1 || card > Cards || !page().isChosen(m.mark)) return page().recordChanged(m.mark);
    // The card stays open until its prize has gone.
    const std::string main = "RightCanvas.ContentCanvas.FreeLotteryCanvas.MainCanvas";
    enableButtons(page().get<D_Canvas>(main), false);
    page().fly({{page().get(formatText("%s.Item_%d", main, card)), goodsOf(m.prize)}},
               [mark = m.mark] { page().recordChanged(mark); });
}

// --- Kinds

struct Kind {
    const char* canvas;
    std::unique_ptr<ActivityPanel> (*create)();
};
template <class Panel>
std::unique_ptr<ActivityPanel> make() {
    return std::make_unique<Panel>();
}
template <auto Caption, class Screen, uint32_t Turns>
std::unique_ptr<ActivityPanel> card() {
    return std::make_unique<CardPanel>(Caption, screen<Screen>, Turns);
}

constexpr Kind kinds[ActivityKinds] = {
    {"BingoCanvas", card<captionOf<MSG_RESP_AC_TAG_BINGO_INFO>, BingoFrame, TextSquaresLeft>},
    {"TruntableCanvas", card<captionOf<MSG_RESP_AC_TAG_TRUNTABLE_INFO>, TruntableFrame, TextSpinsLeft>},
    {"HeroCanvas", make<HeroPanel>},
    {"SmashEggCanvas", card<captionOf<MSG_RESP_AC_TAG_SMASHEGG_INFO>, SmashEggFrame, TextEggsLeft>},
    {"SavingBankCanvas", make<SavingBankPanel>},
    {"TreasureCanvas", card<captionOfTreasure, TreasureFrame, 0>},
    {"LuckMallCanvas", card<captionOf<MSG_RESP_AC_TAG_LUCKMALL_INFO>, LuckMallFrame, 0>},
    {"FreeLotteryCanvas", make<FreeLotteryPanel>},
};

}  // namespace

std::unique_ptr<ActivityPanel> ActivityPanel::create(ActivityKind kind) { return kinds[kind].create(); }
const char* ActivityPanel::canvasName(ActivityKind kind) { return kinds[kind].canvas; }

void InstallActivityPanels() {
    Messages::on<MSG_RESP_AC_HERO_GAIN>(HeroPanel::gained);
    Messages::on<MSG_RESP_AC_SAVINGBANK_GAIN>(SavingBankPanel::gained);
    Messages::on<MSG_RESP_AC_SAVINGBANK_UPDATESTATUS>(SavingBankPanel::stateChanged);
    Messages::on<MSG_RESP_AC_FREELOTTERY_GET>(FreeLotteryPanel::turned);
    Messages::on<MSG_RESP_AC_FREELOTTERY_GAIN>(FreeLotteryPanel::gained);
}
