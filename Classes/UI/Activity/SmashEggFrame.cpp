#include "Classes/UI/Activity/SmashEggFrame.h"

#include <utility>

#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Activity/SmashEggRewardFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

using Info = MSG_RESP_AC_TAG_SMASHEGG_INFO;
constexpr int SpecialEffect = 185, EggEffect = 184;

enum : uint32_t { TextTitle = 993754, TextUntilSpecial = 1910, TextPrice = 1915 };

std::string pathOf(int egg) { return formatText("FormCanvas.EggCanvas_%d", egg); }

enum Shell { Whole = 1, Cracked = 2 };  // numbers of pictures
std::string pictureOf(int kind, Shell shell) {
    constexpr int special = 1, ordinary = 2;
    return formatText("ui/res/SmashEgg/egg_%d_%d.png", kind == Info::Special ? special : ordinary,
                      int(shell));
}

// Rocks an egg, with random pauses so that the eggs don't move together.
void wobble(Node* egg) {
    const auto tenths = [](int low, int high) { return float(randomBetweenInt(high, low)) / 10; };
    const float pause = tenths(3, 10), rest = tenths(5, 12);
    rock(egg, pause, rest);
}

}  // namespace

SmashEggFrame::SmashEggFrame() : ActivityGame("SmashEgg.xml", TextTitle) {}

void SmashEggFrame::_initUI() {
    ActivityGameFrame::_initUI();
    for (int egg = 1; egg <= Eggs; ++egg) onClick(pathOf(egg), [this, egg] { smash(egg); });
    onClick("CanvasReward", [this] {
        const auto pool = activities->list<MSG_RESP_AC_TAG_SMASHEGG_REWARD>();
        SmashEggRewardFrame::Instance()->Show(Message::entries(pool.rewards, pool.count), this);
    });
}

void SmashEggFrame::_setText() {
    ActivityGameFrame::_setText();
    setText("CanvasReward.Label", Texts::AllPrizes);
    setText("LabelNum_2", TextPrice);
}

void SmashEggFrame::begin() {
    m_chosen = 0;
    for (int egg = 1; egg <= Eggs; ++egg) get(pathOf(egg))->stopActions();
    layEggs();
}

void SmashEggFrame::refresh() {
    showCoinPrice(get<D_Canvas>("Price"), info().price);
    show("LabelTip_2", info().untilSpecial);
    setText("LabelTip_2", formatText(GetTextInfo(TextUntilSpecial), info().untilSpecial));
}

void SmashEggFrame::layEggs() {
    const int kind = info().egg;
    for (int egg = 1; egg <= Eggs; ++egg) {
        auto* canvas = get<D_Canvas>(pathOf(egg));
        canvas->SetTouchEnable(true);
        canvas->Show("Tag", kind == Info::Special);
        canvas->Show("Img_1", false);  // the cracked egg
        auto* image = canvas->Find<D_Image>("Img");
        image->setVisible(true);
        image->SetImage(pictureOf(kind, Whole));
        image->stopActions();
        image->setRotation(0);
        wobble(image);
    }
}

void SmashEggFrame::enableEggs(bool on) {
    for (int egg = 1; egg <= Eggs; ++egg) get(pathOf(egg))->SetTouchEnable(on);
}

void SmashEggFrame::smash(int egg) {
    if (!canPay(info().price)) return;
    if (m_lock.ask([this] { return RequestAcSmashEggBegin(uint8_t(mark())); })) m_chosen = egg;
}

void SmashEggFrame::Server_RespAcSmashEggBegin(const MSG_RESP_AC_SMASHEGG_BEGIN& m) {
    using Reply = MSG_RESP_AC_SMASHEGG_BEGIN;
    m_lock.release();
    if (!answered(m, {{Reply::TooPoor, Texts::TooFewButtons}, {Reply::MailFull, Texts::LettersFull}})) {
        if (!IsShow()) return;
        m_chosen = 0;
        layEggs();
        return Reflash();
    }
    const int kind = info().egg;  // kind of the smashed egg; `m.egg` is the kind of the next eggs
    activities->setCoins(m.coins);
    change([&](Info& record) {
        record.smashed = m.smashed;
        record.untilSpecial = m.untilSpecial;
        record.egg = m.egg;
        record.seen = m.seen;
    });
    if (!IsShow()) return;
    Reflash();
    crack(kind, goodsOf(Message::entries(m.rewards, m.count)));
}

void SmashEggFrame::crack(int kind, const std::vector<Goods>& won) {
    constexpr float burstSeconds = 0.36f, restSeconds = 0.5f;
    const int egg = std::exchange(m_chosen, 0);
    if (!egg) return layEggs();
    enableEggs(false);
    auto* canvas = get<D_Canvas>(pathOf(egg));
    m_shine.play(kind == Info::Special ? SpecialEffect : EggEffect, canvas);
    const auto burst = [=] {
        canvas->SetPicture("Img_1", pictureOf(kind, Cracked));
        canvas->Show("Img_1");
        canvas->Show("Img", false);
    };
    const auto fly = [=, this] {
        if (!IsShow()) return;
        std::vector<RewardFlights::Flight> flights;
        for (const Goods& reward : won) flights.push_back({canvas, reward});
        m_flights.start(this, flights, [this] { layEggs(); });
    };
    canvas->stopActions();
    canvas->run(Sequence::create({Delay::create(burstSeconds), Call::create(bind(this, burst)),
                                  Delay::create(restSeconds), Call::create(bind(this, fly))}));
}
