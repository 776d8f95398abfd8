// The device's keys and its keyboard.
#pragma once

#include <string>

namespace engine {

// Also a Ref.
class KeyDelegate {
public:
    virtual ~KeyDelegate() = default;
    virtual void keyBackClicked() {}
    virtual void keyMenuClicked() {}
};

class KeyDispatcher {
public:
    static void add(KeyDelegate* delegate);
    static void remove(KeyDelegate* delegate);

    enum Key { Back = 0, Menu = 1 };
    static void dispatch(Key key);
};

// Whoever takes what is typed; also a Ref. One at a time.
class TextInput {
public:
    virtual ~TextInput() = default;
    virtual void insertText(const std::string& utf8) = 0;
    virtual void deleteBackward() = 0;

    // Shows the keyboard; null hides it.
    static void attach(TextInput* input);
    static TextInput* attached();
};

}  // namespace engine
