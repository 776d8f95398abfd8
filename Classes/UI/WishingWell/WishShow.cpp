#include "Classes/UI/WishingWell/WishShow.h"

#include <algorithm>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {
constexpr int CardEffect = 130, WishEffect = 131, SplashEffect = 132, RiseEffect = 133;
constexpr int CardSound = 1042;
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
    constexpr float growSeconds = 0.12f, fadeSeconds = 0.35f;
    showReward(m_wish, wish);
    for (D_Control* part : m_wish->controls())
        if (auto* image = dynamic_cast<D_Image*>(part)) image->setOpacity(255);
    m_wish->setScale(0.2f);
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
    constexpr float flightSeconds = 0.35f, between = 0.2f, restSeconds = 2;
    const int count = std::clamp<int>(reward.cards, 1, Cards);
    const Point from = m_wish->getPosition();
    const auto middle = [this](int a, int b) { return (m_places[a].at() + m_places[b]) * 0.5f; };
    m_wish->setVisible(false);
    m_canvas->SetPicture("ImgMultpleNum",
                         reward.times == 2 ? "ui/res/wishing/two.png" : "ui/res/wishing/three.png");
    m_shine.add(RiseEffect, m_canvas);
    for (int i = 0; i < count; ++i) {
        D_Canvas* card = m_cards[i];
        const Point to = count == 1 ? middle(0, 2) : count == 2 ? middle(i, i + 1) : m_places[i].at();
        const auto rise = [=] {
            const bool isSoul = reward.kind == WISHING_WELL_REWARDS_ITEM::HeroSoul;
            showReward(card, {isSoul ? RewardHeroSoul : RewardItem, int32_t(reward.id), 0});
            card->setPosition(from);
            card->setRotation(-180);
            card->setScale(0.3f);
        };
        card->run(Sequence::create(
            {Delay::create(between * float(i)), Call::create(bind(this, rise)),
             Together::create({RotateTo::create(flightSeconds, 0), MoveTo::create(flightSeconds, to),
                               ScaleTo::create(flightSeconds, 1)}),
             Call::create(bind(this, [=, this] { landed(i, reward); }))}));
    }
    m_canvas->run(Sequence::create(Delay::create(between * float(count) + restSeconds),
                                   Call::create(bind(this, [this] { toBox(); }))));
}

void WishShow::landed(int card, const WISHING_WELL_REWARDS& reward) {
    m_shine.add(CardEffect, m_cards[card]);
    m_cards[card]->SetText("Num", std::to_string(reward.each));
    AudioManager::Instance()->PlayEffect(CardSound);
    if (card + 1 == std::min<int>(reward.cards, Cards)) m_canvas->Show("ImgMultpleNum", reward.times >= 2);
}

void WishShow::toBox() {
    constexpr float flightSeconds = 0.12f, pulseSeconds = 0.15f;
    m_canvas->Show("ImgMultpleNum", false);
    const Point box = m_wish->getPosition() - Point{0, uiScaled(240)};
    for (D_Canvas* card : m_cards)
        if (card->isVisible())
            card->run(
                Together::create({MoveTo::create(flightSeconds, box), ScaleTo::create(flightSeconds, 0.1f)}));
    const auto end = [this] {
        auto* pulse = ScaleBy::create(pulseSeconds, 1.25f);
        m_box->stopActions();
        m_box->setScale(1);
        m_box->run(Sequence::create(pulse, pulse->reverse()));
        playNext();
    };
    m_canvas->run(Sequence::create(Delay::create(flightSeconds), Call::create(bind(this, end))));
}
