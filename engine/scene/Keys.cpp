#include "engine/scene/Keys.h"

#include <vector>

#include "engine/base/Ref.h"
#include "engine/scene/Host.h"

namespace engine {

namespace {

struct Listener {
    KeyDelegate* delegate;
    Weak<Ref> ref;     // `delegate`, as a weak reference
    uint64_t arrival;  // counts all additions, so that a delegate that is added again is a new listener
};
std::vector<Listener> listeners;
uint64_t arrivals = 0;

// False once the listener is removed, which another listener's call may do.
bool listens(const Listener& listener) {
    return std::ranges::any_of(listeners, [&](const Listener& l) { return l.arrival == listener.arrival; });
}

TextInput* input = nullptr;
Weak<Ref> inputRef;  // `input`, as a weak reference

}  // namespace

void KeyDispatcher::add(KeyDelegate* delegate) {
    remove(delegate);
    listeners.push_back({delegate, dynamic_cast<Ref*>(delegate), ++arrivals});
}

void KeyDispatcher::remove(KeyDelegate* delegate) {
    std::erase_if(listeners,
                  [delegate](const Listener& l) { return l.delegate == delegate || !l.ref.get(); });
}

void KeyDispatcher::dispatch(Key key) {
    for (const Listener& listener : std::vector(listeners)) {
        const Ptr<Ref> alive = listener.ref.get();
        if (!alive || !listens(listener)) continue;
        if (key == Back)
            listener.delegate->keyBackClicked();
        else
            listener.delegate->keyMenuClicked();
    }
}

void TextInput::attach(TextInput* to) {
    input = to;
    inputRef = dynamic_cast<Ref*>(to);
    if (Host* host = currentHost()) host->showKeyboard(to != nullptr);
}

TextInput* TextInput::attached() { return inputRef.get() ? input : nullptr; }

}  // namespace engine
