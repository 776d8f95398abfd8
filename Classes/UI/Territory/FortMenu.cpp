#include "Classes/UI/Territory/FortMenu.h"

#include <algorithm>
#include <iterator>
#include <vector>

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {
constexpr const char* names[] = {"TeamCanvs1", "TeamCanvs2", "TeamCanvs3", "RallyCanvs", "WatchCanvs"};
static_assert(std::size(names) == FortMenu::Buttons);

Point middleOf(const D_Control& control) { return {float(control.Width()) / 2, float(control.Height()) / 2}; }
}  // namespace

void FortMenu::attach(BaseFrame* frame, D_Canvas* menu, std::function<void(int)> chosen,
                      std::function<void(bool)> opened) {
    m_menu = menu;
    m_opened = std::move(opened);
    m_centre = middleOf(*menu);
    menu->setPlacedByCorner(false);  // placed by its middle
    menu->setVisible(false);
    m_background = menu->Find("BkImg");
    for (int i = 0; i < Buttons; ++i) {
        auto* button = menu->Find<D_Canvas>(names[i]);
        m_buttons[size_t(i)] = button;
        m_places[size_t(i)] = button->getPosition() + middleOf(*button);
        button->setPlacedByCorner(false);
        onTap(button, frame, [=] { chosen(i); });
    }
}

FortMenu::Points FortMenu::targets(const Offers& offers) const {
    Points all = m_places;
    std::vector<size_t> lineups;  // the line-ups that the menu offers
    for (size_t i = 0; i < Rally; ++i)
        if (offers[i].shown) lineups.push_back(i);
    if (lineups.size() == 1) all[lineups[0]] = m_places[1];
    if (lineups.size() == 2) {
        const Point higher{0, uiScaled(10.f)};
        all[lineups[0]] = m_places[0] + higher;
        all[lineups[1]] = m_places[2] + higher;
    }
    // If `Rally` is hidden, `Watch` is between the places of both, and a little lower.
    if (!offers[Rally].shown)
        all[Watch] = (m_places[Rally] + m_places[Watch]) * 0.5f - Point{0, uiScaled(20.f)};
    return all;
}

void FortMenu::open(Point centre, const Offers& offers) {
    // The buttons fly a little too far, and then back. Durations are in seconds.
    constexpr float out = 0.2f, back = 0.03f, tooFar = 1.f / 6, untilBackground = 0.1f;
    if (std::ranges::none_of(offers, &Offer::shown)) return;
    m_menu->stopActions();
    m_menu->setPosition(centre);
    m_menu->setVisible(true);
    m_background->setVisible(false);
    m_menu->run(Sequence::create(Delay::create(untilBackground),
                                 Call::create(bind(m_menu, [this] { m_background->setVisible(true); }))));
    const Points places = targets(offers);
    for (size_t i = 0; i < Buttons; ++i) {
        D_Canvas* button = m_buttons[i];
        button->stopActions();
        button->setVisible(offers[i].shown);
        button->SetGray(offers[i].grey);
        button->setScale(1);
        button->setPosition(m_centre);
        const Point way = places[i] - m_centre;
        if (offers[i].shown)
            button->run(Sequence::create(SineIn::create(MoveBy::create(out, way * (1 + tooFar))),
                                         MoveBy::create(back, way * -tooFar)));
    }
    if (m_open) return;
    m_open = true;
    m_opened(true);
}

void FortMenu::close(bool animated) {
    constexpr float seconds = 0.15f, small = 0.3f;
    if (!m_open) return;
    if (!animated) return finish();
    m_background->setVisible(false);
    for (D_Canvas* button : m_buttons) {
        button->stopActions();
        if (button->isVisible())
            button->run(
                Together::create({MoveTo::create(seconds, m_centre), ScaleTo::create(seconds, small)}));
    }
    m_menu->stopActions();
    m_menu->run(Sequence::create(Delay::create(seconds), Call::create(bind(m_menu, [this] { finish(); }))));
}

void FortMenu::finish() {
    m_menu->stopActions();
    m_menu->setVisible(false);
    m_open = false;
    m_opened(false);
}
