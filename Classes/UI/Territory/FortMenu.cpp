#include "Classes/UI/Territory/FortMenu.h"

#include <algorithm>

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {
constexpr const char* names[] = {"TeamCanvs1", "TeamCanvs2", "TeamCanvs3", "RallyCanvs", "WatchCanvs"};
static_assert(std::size(names) == FortMenu::Buttons);
}  // namespace

void FortMenu::attach(BaseFrame* frame, D_Canvas* menu, std::function<void(int)> chosen,
                      std::function<void(bool)> opened) {
    m_menu = menu;
    m_opened = std::move(opened);
    m_centre = {float(menu->Width()) / 2, float(menu->Height()) / 2};
    menu->setPlacedByCorner(false);  // placed by its middle
    menu->setVisible(false);
    m_ground = menu->Find("BkImg");
    for (int i = 0; i < Buttons; ++i) {
        auto* button = m_buttons[size_t(i)] = menu->Find<D_Canvas>(names[i]);
        const Point corner = button->getPosition();
        m_places[size_t(i)] = {corner.x + float(button->Width()) / 2, corner.y + float(button->Height()) / 2};
        button->setPlacedByCorner(false);
        onTap(button, frame, [=] { chosen(i); });
    }
}

std::array<Point, FortMenu::Buttons> FortMenu::targets(const std::array<Offer, Buttons>& offers) const {
    std::array<Point, Buttons> all = m_places;
    const auto lineups = std::span(offers).first(Rally);
    const auto count = std::ranges::count(lineups, true, &Offer::shown);
    size_t place = count == 1 ? 1 : 0;
    for (size_t i = 0; i < lineups.size() && count < Rally; ++i) {
        if (!lineups[i].shown) continue;
        all[i] = m_places[place];
        if (count == 2) all[i].y += uiScaled(10.f);
        place += 2;
    }
    if (!offers[Rally].shown)
        all[Watch] = {(m_places[Rally].x + m_places[Watch].x) / 2,
                      (m_places[Rally].y + m_places[Watch].y) / 2 - uiScaled(20.f)};
    return all;
}

// The buttons fly a little too far, and then back.
void FortMenu::open(Point fort, const std::array<Offer, Buttons>& offers) {
    constexpr float out = 0.2f, back = 0.03f, tooFar = 1.f / 6, groundAfter = 0.1f;
    if (std::ranges::none_of(offers, &Offer::shown)) return;
    m_menu->stopActions();
    m_menu->setPosition(fort);
    m_menu->setVisible(true);
    m_ground->setVisible(false);
    m_menu->run(Sequence::create(Delay::create(groundAfter),
                                 Call::create(bind(m_menu, [this] { m_ground->setVisible(true); }))));
    const auto places = targets(offers);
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
    if (!std::exchange(m_open, true)) m_opened(true);
}

void FortMenu::close(bool animated) {
    constexpr float seconds = 0.15f, small = 0.3f;
    if (!m_open) return;
    if (!animated) return finish();
    m_ground->setVisible(false);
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
