// The device's keys and its keyboard.
#pragma once

#include <string>

namespace engine {

// Has to be a Ref, too, so that the dispatcher notices when it is deleted.
class KeyDelegate {
public:
    virtual ~KeyDelegate() = default;
    virtual void keyBackClicked() {}
    virtual void keyMenuClicked() {}
};

class KeyDispatcher {
public:
    static void add(KeyDelegate* delegate);  // all delegates get each key, the first one added first
    static void remove(KeyDelegate* delegate);

    // Hosts send these numbers.
    enum Key { Back = 0, Menu = 1 };
    static void dispatch(Key key);
};

// Receives typed text; one object at a time. It has to be a Ref, too.
class TextInput {
public:
    virtual ~TextInput() = default;
    virtual void insertText(const std::string& utf8) = 0;
    virtual void deleteBackward() = 0;

    // Sends what is typed to `input`, and shows the keyboard; null hides it.
    static void attach(TextInput* input);
    static TextInput* attached();  // the input that gets what is typed; null: none
};

}  // namespace engine
