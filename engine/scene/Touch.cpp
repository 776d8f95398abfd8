#include "engine/scene/Touch.h"

#include <algorithm>
#include <map>
#include <memory>
#include <vector>

#include "engine/scene/Director.h"
#include "engine/scene/Node.h"

namespace engine {

namespace {

struct Listener {
    TouchDelegate* delegate;
    Weak<Ref> ref;
    int priority;
    bool swallows;
    bool gone = false;
    uint64_t arrival;
};
using Listeners = std::vector<std::shared_ptr<Listener>>;

Listeners listeners;
uint64_t arrivals = 0;

struct Finger {
    Ptr<Touch> touch;
    Listeners claimers;
};
std::map<int, Finger> fingers;

// In drawing order: whoever has the higher number lies in front. Hidden nodes get none.
void number(Node* node, std::map<const Ref*, int>& numbers) {
    if (!node->isVisible()) return;
    node->sortChildren();
    const auto& children = node->children();
    size_t i = 0;
    for (; i < children.size() && children[i]->getZ() < 0; ++i) number(children[i], numbers);
    if (!node->isTouchedBeforeContent()) numbers[node] = int(numbers.size());
    for (; i < children.size(); ++i) number(children[i], numbers);
    if (node->isTouchedBeforeContent()) numbers[node] = int(numbers.size());
}

Listeners searchOrder() {
    std::map<const Ref*, int> numbers;
    if (Node* scene = Director::scene()) number(scene, numbers);

    struct Place {
        std::shared_ptr<Listener> listener;
        int depth;
    };
    std::vector<Place> places;
    for (auto& listener : listeners) {
        Ref* ref = listener->ref;
        if (!ref || listener->gone) continue;
        auto found = numbers.find(ref);
        if (found != numbers.end())
            places.push_back({listener, found->second});
        else if (!dynamic_cast<Node*>(ref))
            places.push_back({listener, INT_MAX});
    }
    std::sort(places.begin(), places.end(), [](const Place& a, const Place& b) {
        if (a.listener->priority != b.listener->priority) return a.listener->priority < b.listener->priority;
        return a.depth != b.depth ? a.depth > b.depth : a.listener->arrival > b.listener->arrival;
    });
    Listeners order;
    for (Place& place : places) order.push_back(place.listener);
    return order;
}

// Nobody hears of a touch once it is gone, or its registration is.
template <class Call>
bool tell(const std::shared_ptr<Listener>& listener, Call call) {
    Ptr<Ref> alive = listener->ref.get();
    return alive && !listener->gone && call(listener->delegate);
}

void begin(int id, Point at) {
    TouchDispatcher::dispatch(TouchDispatcher::Cancelled, id, at);  // a finger that never went up
    auto touch = Ptr<Touch>::adopt(new Touch(id, at));
    Finger& finger = fingers[id] = {touch, {}};
    for (auto& listener : searchOrder()) {
        if (!tell(listener, [&](TouchDelegate* d) { return d->touchBegan(touch); })) continue;
        finger.claimers.push_back(listener);
        if (listener->swallows) break;
    }
}

}  // namespace

void TouchDispatcher::add(TouchDelegate* delegate, int priority, bool swallows) {
    for (auto& listener : listeners)
        if (listener->delegate == delegate && !listener->gone && listener->ref.get()) {
            listener->priority = priority;
            listener->swallows = swallows;
            return;
        }
    std::erase_if(listeners, [](auto& listener) { return listener->gone || !listener->ref.get(); });
    listeners.push_back(std::make_shared<Listener>(
        Listener{delegate, dynamic_cast<Ref*>(delegate), priority, swallows, false, ++arrivals}));
}

void TouchDispatcher::remove(TouchDelegate* delegate) {
    for (auto& listener : listeners)
        if (listener->delegate == delegate) listener->gone = true;
}

void TouchDispatcher::dispatch(Phase phase, int id, Point at) {
    if (phase == Down) return begin(id, at);
    auto found = fingers.find(id);
    if (found == fingers.end()) return;
    Finger finger = found->second;
    finger.touch->moveTo(at);
    if (phase != Moved) fingers.erase(found);
    for (auto& claimer : finger.claimers)
        tell(claimer, [&](TouchDelegate* d) {
            if (phase == Moved) d->touchMoved(finger.touch);
            if (phase == Up) d->touchEnded(finger.touch);
            if (phase == Cancelled) d->touchCancelled(finger.touch);
            return true;
        });
}

void TouchDispatcher::cancelAll() {
    while (!fingers.empty()) {
        auto& [id, finger] = *fingers.begin();
        dispatch(Cancelled, id, finger.touch->getLocation());
    }
}

}  // namespace engine
