// The free lottery on the page of events: the player turns one of three cards. He can take its prize at once,
// which can halve it, or do an errand for the whole prize.
#include <algorithm>
#include <utility>

#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Activity/ActivityGameFrame.h"
#include "Classes/UI/Activity/ActivityPages.h"
#include "Classes/UI/Activity/SmashEggRewardFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextUnderCards = 1928,
    TextOneCard = 1929,
    TextDrawn = 1931,
    TextChoose = 1932,
    TextNow = 1933,
    TextFogRoad = 1934,
    TextNights = 1935,
    TextHeroBattles = 1936,
    TextNewHeroes = 1937,
    TextContests = 1938,
    TextRaids = 1939,
    TextNewDraws = 1942,
    TextOneOf = 34936
};

// Returns the text that asks for the errand; 0: unknown errand.
uint32_t textOf(CardErrand errand) {
    switch (errand) {
        case ErrandFogRoad: return TextFogRoad;
        case ErrandNights: return TextNights;
        case ErrandHeroBattles: return TextHeroBattles;
        case ErrandNewHeroes: return TextNewHeroes;
        case ErrandContests: return TextContests;
        case ErrandRaids: return TextRaids;
    }
    return 0;
}

class FreeLotteryPanel : public TwoPages {
    using Info = MSG_RESP_AC_TAG_FREELOTTERY_INFO;
    static constexpr int Cards = 3;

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
    // Hides the countdown to new draws if it is over. Returns true if the player gets new draws. He gets none
    // while he still has some.
    bool endCountdown(int mark);
    void turnCard(int card);
    void earnPrize();  // takes the whole prize if the errand is done, else leads to the errand
    static void enableButtons(D_Canvas* main, bool on);
    // Stores the fields that both kinds of answers have.
    template <class Answer>
    static void update(Info& info, const Answer& m);
};

void FreeLotteryPanel::attach(ActivityExFrame& screen, D_Canvas* canvas) {
    TwoPages::attach(screen, canvas);
    for (int card = 1; card <= Cards; ++card)
        onTap(canvas->Find(formatText("MainCanvas.Item_%d", card)), &screen,
              [this, card] { turnCard(card); });
    // The first button takes the prize at once, which can halve it. The second one takes all of it, after an
    // errand.
    onTap(canvas->Find("MainCanvas.BtnCanvas.Btn_1"), &screen,
          [] { AlertFrame::Instance()->Show(AlertTakePrize, {activities->selectedMark}, &page()); });
    onTap(canvas->Find("MainCanvas.BtnCanvas.Btn_2"), &screen, [this] { earnPrize(); });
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
    if (reset)
        turnTo(FirstPage);
    else
        endCountdown(mark);  // the countdown may have ended while the long text was shown
    const Info info = *activities->get<Info>(mark);
    auto* main = m_canvas->Find<D_Canvas>("MainCanvas");
    enableButtons(main, true);
    main->SetText("Content", caption.about);
    main->Show("TipCanvas", !info.card);
    main->Show("TipCanvas.Tip", info.drawn < info.draws);
    main->Show("BtnCanvas", info.card);
    main->SetText("TipCanvas.Num", formatText(GetTextInfo(TextDrawn), info.drawn, info.draws));
    main->Show("CDCanvas", !info.card && activities->untilNext(mark) > 0);
    main->SetText("BtnCanvas.Btn_2.Label", info.progress < info.target ? Texts::LetsGo : Texts::Take);
    const uint32_t errand = textOf(CardErrand(info.errand));
    const int done = std::min(info.progress, info.target);
    main->SetText("BtnCanvas.Tip_2",
                  errand ? formatText(GetTextInfo(errand), info.target, done, info.target) : "");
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
    constexpr size_t inRow = 6;
    showPool(m_list, inRow, prizes, &page());
}

void FreeLotteryPanel::tick(int mark) {
    m_canvas->SetText("MainCanvas.CDCanvas.Time", activityTime(activities->untilNext(mark)));
    if (endCountdown(mark)) page().recordChanged(mark);
}

bool FreeLotteryPanel::endCountdown(int mark) {
    D_Control* countdown = m_canvas->Find("MainCanvas.CDCanvas");
    if (activities->untilNext(mark) > 0 || !countdown->isVisible()) return false;
    countdown->setVisible(false);
    const auto info = activities->get<Info>(mark);
    if (!info || info->drawn < info->draws) return false;
    activities->change<Info>(mark, [](Info& record) { record.drawn = 0; });
    return true;
}

void FreeLotteryPanel::turnCard(int card) {
    const auto info = activities->get<Info>(activities->selectedMark);
    if (!info || card == info->card) return;
    if (info->card) return say(TextOneCard);
    if (info->drawn < info->draws) RequestAcFreeLotteryGet(info->mark, uint8_t(card));
}

void FreeLotteryPanel::earnPrize() {
    const auto info = activities->get<Info>(activities->selectedMark);
    if (!info) return;
    constexpr bool later = true;  // takes the whole prize
    if (info->progress >= info->target) return RequestAcFreeLotteryGain(info->mark, later);
    Shortcuts::go(From::FreeLottery, info->errand, {}, &page());
}

template <class Answer>
void FreeLotteryPanel::update(Info& info, const Answer& m) {
    info.nextDraws = m.nextDraws;
    info.prize = m.prize;
    info.drawn = m.drawn;
    info.draws = m.draws;
    activities->setNext(m.mark, m.nextDraws);
}

void FreeLotteryPanel::turned(const MSG_RESP_AC_FREELOTTERY_GET& m) {
    using Reply = MSG_RESP_AC_FREELOTTERY_GET;
    if (eventHasEnded(m.result) || m.result == Reply::Vanished) return page().Close();
    if (m.result != ActivityDone || !activities->get<Info>(m.mark)) return;
    page().SetHitFlag(ActivityEntry, m.mark, m.seen);
    activities->change<Info>(m.mark, [&](Info& info) {
        update(info, m);
        info.card = m.card;
        info.errand = m.errand;
        info.progress = m.progress;
        info.target = m.target;
    });
    page().recordChanged(m.mark);
}

void FreeLotteryPanel::gained(const MSG_RESP_AC_FREELOTTERY_GAIN& m) {
    using Reply = MSG_RESP_AC_FREELOTTERY_GAIN;
    if (eventHasEnded(m.result)) return page().Close();
    if (m.result == Reply::MailFull) return Mail::openFullMail();
    page().SetHitFlag(ActivityEntry, m.mark, m.seen);
    int card = 0;  // the card that was open; a refusal closes it, too
    activities->change<Info>(m.mark, [&](Info& info) {
        update(info, m);
        card = std::exchange(info.card, 0);
    });
    const bool won = m.result == ActivityDone || m.result == Reply::AlsoDone;
    if (!won || card < 1 || card > Cards || !page().isChosen(m.mark)) return page().recordChanged(m.mark);
    // The card stays open until its prize has flown away.
    auto* main = page().canvasOf(FreeLotteryActivity)->Find<D_Canvas>("MainCanvas");
    enableButtons(main, false);
    page().fly({{main->Find(formatText("Item_%d", card)), goodsOf(m.prize)}},
               [mark = m.mark] { page().recordChanged(mark); });
}

}  // namespace

std::unique_ptr<ActivityPanel> makeFreeLotteryPanel() { return std::make_unique<FreeLotteryPanel>(); }

void InstallFreeLottery() {
    Messages::on<MSG_RESP_AC_FREELOTTERY_GET>(FreeLotteryPanel::turned);
    Messages::on<MSG_RESP_AC_FREELOTTERY_GAIN>(FreeLotteryPanel::gained);
}
