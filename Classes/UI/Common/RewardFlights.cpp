#include "Classes/UI/Common/RewardFlights.h"

#include <algorithm>

#include "Classes/Logic/scene/UIEffectPlayer.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

// Ids of effects in xml/act/UIEffect.xml.
constexpr int TrailEffect = 172, TickEffect = 142, BurstEffect = 160;

constexpr float PictureSize = 76;   // in units of layouts
constexpr int AboveControls = 200;  // Z order of the pictures

// Each picture first grows, and then flies. The next picture begins `SecondsBetween` later.
constexpr float JumpSeconds = 0.15f, FlightSeconds = 0.55f, SecondsBetween = 0.06f;
constexpr float JumpScale = 1.3f, ArrivalScale = 0.4f;

// The position of the town's bag in the coordinates of `root`; if the town was never open, that of the
// screen's lower right corner.
Point bagIn(const Node* root) {
    const BaseFrame* town = Screens::get("GameFrame");
    if (town && town->layout())
        if (D_Control* bag = town->layout()->GetControl("AttackCanvas.BagHouseBtnCanvas"))
            return root->toLocal(middleOf(bag));
    return root->toLocal({Director::winSize().width, 0});
}

}  // namespace

D_Image* RewardFlights::unusedPicture(BaseFrame* screen) {
    for (D_Image* image : m_pictures)
        if (!image->isVisible()) return image;
    const float size = uiScaled(PictureSize);
    auto* image = makeControl<D_Image>(size, size);
    image->SetSizeMode(SizeFit);
    image->setPlacedByCorner(false);
    screen->layout()->GetRoot()->Append(image, "Flight_" + std::to_string(m_pictures.size()));
    m_pictures.push_back(image);
    return image;
}

std::vector<RewardFlights::Start> RewardFlights::startsOf(const std::vector<Flight>& flights) {
    std::vector<Start> starts;
    for (const Flight& flight : flights) starts.push_back({middleOf(flight.from), flight.reward});
    return starts;
}

void RewardFlights::start(BaseFrame* screen, const std::vector<Flight>& flights,
                          std::function<void()> arrived) {
    fly(screen, startsOf(flights), WindowShines, std::move(arrived));
}

void RewardFlights::take(BaseFrame* screen, const std::vector<Flight>& flights) {
    fly(screen, startsOf(flights), CellsShine);
}

void RewardFlights::prepare(const std::vector<Flight>& flights, std::function<bool()> isGranted) {
    m_prepared.push_back({startsOf(flights), std::move(isGranted)});
}

void RewardFlights::startGranted(BaseFrame* screen) {
    std::erase_if(m_prepared, [&](const Prepared& waiting) {
        if (!waiting.isGranted()) return false;
        fly(screen, waiting.starts, CellsShine);
        return true;
    });
}

void RewardFlights::fly(BaseFrame* screen, const std::vector<Start>& starts, Shine shine,
                        std::function<void()> arrived) {
    if (!screen->layout() || starts.empty()) {
        if (arrived) arrived();
        return;
    }
    D_Canvas* root = screen->layout()->GetRoot();
    const Point bag = bagIn(root);
    float wait = 0;
    for (const Start& start : starts) {
        D_Image* image = unusedPicture(screen);
        image->stopActions();
        image->setVisible(true);
        image->SetImage(pictureOf(start.reward).icon);
        root->reorder(image, AboveControls);
        image->setPosition(root->toLocal(start.from));
        image->setScale(1);
        m_effects.add(TrailEffect, image);
        if (shine == CellsShine) m_effects.add(TickEffect, root, EffectOptions{.anchor = image});
        const auto end = [image, arrived] {
            image->setVisible(false);
            if (arrived) arrived();
        };
        image->run(Sequence::create({Delay::create(wait), ScaleTo::create(JumpSeconds, JumpScale),
                                     Together::create({MoveTo::create(FlightSeconds, bag),
                                                       ScaleTo::create(FlightSeconds, ArrivalScale)}),
                                     Call::create(bind(this, end))}));
        arrived = {};  // only the first picture calls `arrived`
        wait += SecondsBetween;
    }
    if (shine == WindowShines) m_effects.add(BurstEffect, root);
}

bool RewardFlights::isFlying() const { return std::ranges::any_of(m_pictures, &D_Image::isVisible); }

void RewardFlights::stop() {
    m_prepared.clear();
    m_effects.stop();
    for (D_Image* image : m_pictures) {
        image->stopActions();
        image->setVisible(false);
    }
}

std::vector<RewardFlights::Flight> flightsFrom(D_Canvas* cells, std::span<const Goods> rewards) {
    std::vector<RewardFlights::Flight> flights;
    for (const Goods& reward : rewards) {
        D_Control* cell = cells->GetControl(formatText("Reward_%d", int(flights.size()) + 1));
        if (!cell) break;
        flights.push_back({cell, reward});
    }
    return flights;
}
