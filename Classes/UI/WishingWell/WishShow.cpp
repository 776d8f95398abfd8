#include "Classes/UI/WishingWell/WishShow.h"

#include <algorithm>
#include <string>
#include <utility>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {
constexpr int CardEffect = 130, WishEffect = 131, SplashEffect = 132, RiseEffect = 133;
constexpr int CardSound = 1042;
constexpr uint8_t Opaque = 255;
}  // namespace

void WishShow::attach(D_Canvas* canvas, D_Control* box, std::function<void()> changed) {
    m_canvas = canvas;
    m_box = box;
    m_changed = std::move(changed);
    m_wish = canvas->Find<D_Canvas>("DisappearItem");
    for (int i = 0; i < Cards; ++i) {
        m_cards[i] = canvas->Find<D_Canvas>(formatText("RewardItem%d", i + 1));
        m_places[i] = m_cards[i];
    }
}

void WishShow::add(const Play& play) {
    m_plays.push_back(play);
    if (!m_playing) playNext();
}

void WishShow::stop() {
    m_plays.clear();
    m_playing = false;
    m_shine.stop();
    if (!m_canvas) return;  // the window was never opened
    m_canvas->setVisible(false);
    m_canvas->stopActions();
    m_wish->stopActions();
    for (D_Canvas* card : m_cards) card->stopActions();
}

void WishShow::playNext() {
    m_shine.stop();
    m_playing = !m_plays.empty();
    m_canvas->setVisible(m_playing);
    m_changed();
    if (!m_playing) return;
    const Play play = m_plays.front();
    m_plays.pop_front();
    m_canvas->Show("ImgMultpleNum", false);
    for (D_Canvas* card : m_cards) card->setVisible(false);
    if (play.reward.cards)
        flyOut(play.reward);
    else
        fallIn(play.wish);
}

void WishShow::fallIn(const Goods& wish) {
    constexpr float growSeconds = 0.12f, fadeSeconds = 0.35f, firstSize = 0.2f;
    showReward(m_wish, wish);
    for (D_Control* part : m_wish->controls())
        if (auto* image = dynamic_cast<D_Image*>(part)) image->setOpacity(Opaque);
    m_wish->setScale(firstSize);
    m_shine.add(WishEffect, m_wish);
    const auto fade = [this] {
        m_shine.add(SplashEffect, m_canvas);
        m_wish->SetText("Num", "");
        for (D_Control* part : m_wish->controls())
            if (dynamic_cast<D_Image*>(part)) part->run(FadeOut::create(fadeSeconds));
    };
    const auto end = [this] {
        m_wish->setVisible(false);
        playNext();
    };
    m_wish->run(Sequence::create({ScaleTo::create(growSeconds, 1), Delay::create(growSeconds),
                                  Call::create(bind(this, fade)), Delay::create(fadeSeconds),
                                  Call::create(bind(this, end))}));
}

void WishShow::flyOut(const WISHING_WELL_REWARDS& reward) {
    constexpr float flightSeconds = 0.35f, secondsBetween = 0.2f, restSeconds = 2;
    constexpr float firstSize = 0.3f, firstTurn = -180;  // degrees
    const int count = std::clamp<int>(reward.cards, 1, Cards);
    const Goods shown{.type = WISHING_WELL_REWARDS_ITEM::typeOf(reward.kind), .id = int32_t(reward.id)};
    const Point from = m_wish->getPosition();
    m_wish->setVisible(false);
    m_canvas->SetPicture("ImgMultpleNum",
                         reward.times == 2 ? "ui/res/wishing/two.png" : "ui/res/wishing/three.png");
    m_shine.add(RiseEffect, m_canvas);
    for (int i = 0; i < count; ++i) {
        D_Canvas* card = m_cards[i];
        const auto rise = [=] {
            showReward(card, shown);
            card->setPosition(from);
            card->setRotation(firstTurn);
            card->setScale(firstSize);
        };
        card->run(Sequence::create({Delay::create(secondsBetween * float(i)), Call::create(bind(this, rise)),
                                    Together::create({RotateTo::create(flightSeconds, 0),
                                                      MoveTo::create(flightSeconds, placeOf(i, count)),
                                                      ScaleTo::create(flightSeconds, 1)}),
                                    Call::create(bind(this, [=, this] { landed(i, reward); }))}));
    }
    m_canvas->run(Sequence::create(Delay::create(secondsBetween * float(count) + restSeconds),
                                   Call::create(bind(this, [this] { toBox(); }))));
}

// Returns the place of a card. One or two cards are centred, as three are.
Point WishShow::placeOf(int card, int count) const {
    const auto between = [this](int a, int b) { return (m_places[a].at() + m_places[b]) * 0.5f; };
    if (count == 1) return between(0, 2);
    if (count == 2) return between(card, card + 1);
    return m_places[card];
}

void WishShow::landed(int card, const WISHING_WELL_REWARDS& reward) {
    m_shine.add(CardEffect, m_cards[card]);
    m_cards[card]->SetText("Num", std::to_string(reward.each));
    AudioManager::Instance()->PlayEffect(CardSound);
    if (card + 1 == std::min<int>(reward.cards, Cards)) m_canvas->Show("ImgMultpleNum", reward.times >= 2);
}

void WishShow::toBox() {
    constexpr float flightSeconds = 0.12f, lastSize = 0.1f;
    constexpr float pulseSeconds = 0.15f, pulseSize = 1.25f;
    constexpr float belowWish = 240;  // in units of layouts
    m_canvas->Show("ImgMultpleNum", false);
    const Point end = m_wish->getPosition() - Point{0, uiScaled(belowWish)};
    for (D_Canvas* card : m_cards)
        if (card->isVisible())
            card->run(Together::create(
                {MoveTo::create(flightSeconds, end), ScaleTo::create(flightSeconds, lastSize)}));
    const auto arrive = [this] {
        auto* pulse = ScaleBy::create(pulseSeconds, pulseSize);
        m_box->stopActions();
        m_box->setScale(1);
        m_box->run(Sequence::create(pulse, pulse->reverse()));
        playNext();
    };
    m_canvas->run(Sequence::create(Delay::create(flightSeconds), Call::create(bind(this, arrive))));
}
