// Begin reading at `TouchDispatcher::dispatch`. `searchOrder` sorts the objects that may get a touch;
// `meantBy` finds the control that the player means if the finger came down beside it.
#include "engine/scene/Touch.h"

#include <algorithm>
#include <map>
#include <memory>
#include <vector>

#include "engine/base/Thumb.h"
#include "engine/base/Time.h"
#include "engine/scene/Director.h"
#include "engine/scene/Node.h"

namespace engine {

namespace {

struct Listener {
    TouchDelegate* delegate;
    Weak<Ref> ref;  // `delegate`, as a weak reference
    int priority;
    bool swallows;
    bool removed = false;
    uint64_t arrival;  // the listener that was added last has the highest number

    bool isActive() const { return !removed && ref.get(); }
};
using Listeners = std::vector<std::shared_ptr<Listener>>;

Listeners listeners;  // in no order
// Removed listeners, to be used again: while lists scroll, nodes are added and removed all the time.
Listeners spare;
uint64_t arrivals = 0;

struct Claim {
    std::shared_ptr<Listener> listener;
    bool lost = false;  // whether a drag has taken the touch from the listener: see `takeFrom`
};
using Claims = std::vector<std::shared_ptr<Claim>>;

struct Finger {
    Ptr<Touch> touch;
    Claims claims;
};
std::map<int, Finger> fingers;

// Returns all listeners that may get a touch now, in the order that `TouchDispatcher::add` describes.
Listeners searchOrder() {
    uint32_t last = 0;
    if (Node* scene = Director::scene()) scene->numberForTouch(last);

    struct Place {
        std::shared_ptr<Listener> listener;
        uint32_t touchOrder;
    };
    constexpr uint32_t beforeAllNodes = UINT32_MAX;
    std::vector<Place> places;
    for (auto& listener : listeners) {
        if (!listener->isActive()) continue;
        auto* node = dynamic_cast<Node*>(listener->ref.get());
        if (!node)
            places.push_back({listener, beforeAllNodes});
        else if (node->isEntered() && node->isVisibleInTree())
            places.push_back({listener, node->touchOrder()});
    }
    std::sort(places.begin(), places.end(), [](const Place& a, const Place& b) {
        if (a.listener->priority != b.listener->priority) return a.listener->priority < b.listener->priority;
        if (a.touchOrder != b.touchOrder) return a.touchOrder > b.touchOrder;
        return a.listener->arrival > b.listener->arrival;
    });
    Listeners order;
    for (Place& place : places) order.push_back(place.listener);
    return order;
}

// Calls the delegate, unless it is deleted or was removed.
template <class Call>
void tell(const Listener& listener, Call call) {
    const Ptr<Ref> alive = listener.ref.get();
    if (listener.isActive()) call(*listener.delegate);
}

bool isIn(const Node* subtree, const Listener& listener) {
    for (const Node* node = dynamic_cast<Node*>(listener.ref.get()); node; node = node->getParent())
        if (node == subtree) return true;
    return false;
}

// Returns the delegate that is closest to the finger. A control on a card comes before the card, even if the
// finger is only near the control.
const TouchDelegate* meantBy(const Touch* touch) {
    const Listener* closest = nullptr;
    float least = std::numeric_limits<float>::infinity();
    for (const auto& listener : searchOrder()) {
        const float distance = listener->delegate->distanceTo(touch);
        const bool isCardOfClosest =
            distance == 0 && closest && isIn(dynamic_cast<Node*>(listener->ref.get()), *closest);
        if (isCardOfClosest || listener->delegate->isGroundUnder(touch)) break;
        if (distance >= least) continue;
        least = distance;
        closest = listener.get();
        if (least == 0) break;
    }
    return closest ? closest->delegate : nullptr;
}

void begin(int id, Point at) {
    TouchDispatcher::dispatch(TouchDispatcher::Cancelled, id, at);  // its last touch may never have ended
    const Ptr<Touch> touch = TouchDispatcher::wouldTouch(id, at);
    fingers[id] = {touch, {}};
    for (auto& listener : searchOrder()) {
        bool claimed = false;
        tell(*listener, [&](TouchDelegate& delegate) { claimed = delegate.touchBegan(touch); });
        const auto finger = fingers.find(id);
        if (finger == fingers.end() || finger->second.touch != touch) {  // `touchBegan` has cancelled it
            if (claimed) tell(*listener, [&](TouchDelegate& delegate) { delegate.touchCancelled(touch); });
            return;
        }
        if (!claimed) continue;
        finger->second.claims.push_back(std::make_shared<Claim>(Claim{listener}));
        if (listener->swallows) break;
    }
}

// Removes listeners that aren't active any more from the list. If no touch refers to a removed listener, it
// becomes a spare one.
void clearListeners() {
    const auto inactive = std::partition(listeners.begin(), listeners.end(),
                                         [](const auto& listener) { return listener->isActive(); });
    std::copy_if(inactive, listeners.end(), std::back_inserter(spare),
                 [](const auto& listener) { return listener.use_count() == 1; });
    listeners.erase(inactive, listeners.end());
}

}  // namespace

Touch::Touch(int id, Point at) : m_id(id), m_start(at), m_location(at), m_low(at), m_high(at) {
    constexpr double frame = 1000 / 30.;  // as if the finger had been there since the last frame
    m_way.fill({Time::now() - frame, at});
    m_rest = {Time::now(), at};
}

void Touch::moveTo(Point at) {
    if (at == m_location) return;
    m_location = at;
    const double now = Time::now();
    constexpr double sameFrame = 1;  // milliseconds; movements that are closer together are one step
    if (now - m_way[0].time >= sameFrame) std::copy_backward(m_way.begin(), m_way.end() - 1, m_way.end());
    m_way[0] = {now, at};
    m_low = {std::min(m_low.x, at.x), std::min(m_low.y, at.y)};
    m_high = {std::max(m_high.x, at.x), std::max(m_high.y, at.y)};
    constexpr float trembling = 4;  // units
    if ((at - m_rest.to).length() > trembling) m_rest = {now, at};
}

bool Touch::hasOnlyRolled() const {
    const Size span = getSpan();
    return std::hypot(span.width, span.height) < thumb::inWindow(thumb::Roll, Director::winSize());
}

double Touch::getRestTime() const { return Time::now() - m_rest.time; }

Point Touch::getSpeed() const {
    constexpr double rest = 100, memory = 150;  // milliseconds
    const Step& newest = m_way[0];
    if (Time::now() - newest.time > rest) return {};
    // Measures from the oldest step that isn't forgotten.
    for (size_t i = m_way.size() - 1; i > 0; --i)
        if (const double took = newest.time - m_way[i].time; took > 0 && took < memory)
            return (newest.to - m_way[i].to) * float(1000 / took);
    return {};
}

void TouchDispatcher::add(TouchDelegate* delegate, int priority, bool swallows) {
    for (auto& listener : listeners)
        if (listener->delegate == delegate && listener->isActive()) {
            listener->priority = priority;
            listener->swallows = swallows;
            return;
        }
    clearListeners();
    if (spare.empty()) spare.push_back(std::make_shared<Listener>());
    listeners.push_back(std::move(spare.back()));
    spare.pop_back();
    *listeners.back() = {.delegate = delegate,
                         .ref = dynamic_cast<Ref*>(delegate),
                         .priority = priority,
                         .swallows = swallows,
                         .arrival = ++arrivals};
}

void TouchDispatcher::remove(TouchDelegate* delegate) {
    for (auto& listener : listeners)
        if (listener->delegate == delegate) listener->removed = true;
}

void TouchDispatcher::dispatch(Phase phase, int id, Point at) {
    if (phase == Down) return begin(id, at);
    auto found = fingers.find(id);
    if (found == fingers.end()) return;
    Finger finger = found->second;  // a copy, since the calls may change `fingers`
    finger.touch->moveTo(at);
    if (phase != Moved) fingers.erase(found);
    for (auto& claim : finger.claims) {
        if (claim->lost) continue;
        tell(*claim->listener, [&](TouchDelegate& delegate) {
            if (phase == Moved) delegate.touchMoved(finger.touch);
            if (phase == Up) delegate.touchEnded(finger.touch);
            if (phase == Cancelled) delegate.touchCancelled(finger.touch);
        });
    }
}

Ptr<Touch> TouchDispatcher::wouldTouch(int id, Point at) {
    auto touch = Ptr<Touch>::adopt(new Touch(id, at));
    touch->m_meant = meantBy(touch);
    return touch;
}

bool TouchDispatcher::follows(const TouchDelegate* delegate, const Touch* touch) {
    for (const auto& [id, finger] : fingers)
        if (finger.touch.get() == touch)
            return std::any_of(finger.claims.begin(), finger.claims.end(), [=](const auto& claim) {
                return claim->listener->delegate == delegate && !claim->lost && !claim->listener->removed;
            });
    return false;
}

void TouchDispatcher::takeFrom(Node* subtree, Touch* touch, TouchDelegate* except) {
    auto found = fingers.find(touch->getId());
    if (found == fingers.end() || found->second.touch != touch) return;
    for (const auto& claim : Claims(found->second.claims)) {
        const Listener& listener = *claim->listener;
        if (claim->lost || listener.delegate == except || !isIn(subtree, listener)) continue;
        claim->lost = true;
        tell(listener, [&](TouchDelegate& delegate) { delegate.touchCancelled(touch); });
    }
}

void TouchDispatcher::cancelAll() {
    while (!fingers.empty()) {
        auto& [id, finger] = *fingers.begin();
        dispatch(Cancelled, id, finger.touch->getLocation());
    }
}

void askInTouchOrder(const std::function<bool(Node& node, bool swallows)>& ask) {
    for (const auto& listener : searchOrder()) {
        const Ptr<Ref> alive = listener->ref.get();
        auto* node = dynamic_cast<Node*>(alive.get());
        if (node && !listener->removed && ask(*node, listener->swallows)) return;
    }
}

}  // namespace engine
