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

std::string canvasOf(int egg) { return formatText("FormCanvas.EggCanvas_%d", egg); }
std::string pictureOf(int kind, bool cracked) {
    return formatText("ui/res/SmashEgg/egg_%d_%d.png", kind == Info::Special ? 1 : 2, cracked ? 2 : 1);
}

void wobble(Node* node) {
    const auto wait = [](int low, int high) {
        return Delay::create(float(randomBetweenInt(low, high)) / 10);
    };
    node->run(RepeatForever::create(
        Sequence::create({wait(3, 10), RotateBy::create(0.12f, -20), RotateBy::create(0.08f, 35),
                          RotateBy::create(0.06f, -30), RotateBy::create(0.03f, 15), wait(5, 12)})));
}

}  // namespace

SmashEggFrame::SmashEggFrame() : ActivityGame("SmashEgg.xml", TextTitle) {}

void SmashEggFrame::_initUI() {
    ActivityGameFrame::_initUI();
    for (int egg = 1; egg <= Eggs; ++egg) onClick(canvasOf(egg), [this, egg] { smash(egg); });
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
    for (int egg = 1; egg <= Eggs; ++egg) get(canvasOf(egg))->stopActions();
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
        auto* canvas = get<D_Canvas>(canvasOf(egg));
        canvas->SetTouchEnable(true);
        canvas->Show("Tag", kind == Info::Special);
        canvas->Show("Img_1", false);
        auto* image = canvas->Find<D_Image>("Img");
        image->setVisible(true);
        image->SetImage(pictureOf(kind, false));
        image->stopActions();
        image->setRotation(0);
        image->setAnchor({0.5f, 0.4f});
        wobble(image);
    }
}

void SmashEggFrame::enableEggs(bool on) {
    for (int i = 1; i <= Eggs; ++i) get(canvasOf(i))->SetTouchEnable(on);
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
    const int kind = info().egg;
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

// Shows how the chosen egg bursts and its prizes fly away, and then new eggs.
void SmashEggFrame::crack(int kind, const std::vector<Goods>& won) {
    constexpr float burstSeconds = 0.36f, restSeconds = 0.5f;
    const int egg = std::exchange(m_chosen, 0);
    if (!egg) return layEggs();
    enableEggs(false);
    auto* canvas = get<D_Canvas>(canvasOf(egg));
    m_shine.play(kind == Info::Special ? SpecialEffect : EggEffect, canvas);
    canvas->stopActions();
    canvas->run(Sequence::create({Delay::create(burstSeconds),
                                  Call::create(bind(this,
                                                    [=] {
                                                        canvas->SetPicture("Img_1", pictureOf(kind, true));
                                                        canvas->Show("Img_1");
                                                        canvas->Show("Img", false);
                                                    })),
                                  Delay::create(restSeconds), Call::create(bind(this, [=, this] {
                                      if (!IsShow()) return;
                                      std::vector<RewardFlights::Flight> flights;
                                      for (const Goods& reward : won) flights.push_back({canvas, reward});
                                      m_flights.start(this, flights, [this] { layEggs(); });
                                  }))}));
}
