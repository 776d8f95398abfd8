// A label that the keyboard types into.
#pragma once

#include "engine/scene/Keys.h"
#include "engine/text/Label.h"

namespace engine {

class TextField;

// These functions return true if they refuse the event, or handle it in place of the field. They get the text
// that is inserted or deleted, and its length in bytes. A delegate has to be a Ref, too; else it is never
// asked.
class TextFieldDelegate {
public:
    virtual ~TextFieldDelegate() = default;
    virtual bool onTextFieldAttachWithIME(TextField*) { return false; }
    virtual bool onTextFieldDetachWithIME(TextField*) { return false; }
    virtual bool onTextFieldInsertText(TextField*, const char*, int) { return false; }
    virtual bool onTextFieldDeleteBackward(TextField*, const char*, int) { return false; }
};

class TextField : public Label, public TextInput {
public:
    static TextField* create(const std::string& font, float size);

    // Show the keyboard and type into this field, or hide it. Return false if the delegate refuses.
    bool attachWithIME();
    bool detachWithIME();
    void setDelegate(TextFieldDelegate* delegate);
    void setSecureTextEntry(bool dots);  // shows dots for the text

    void insertText(const std::string& utf8) override;
    void deleteBackward() override;
    void onExit() override;

protected:
    std::string shownText() override;

private:
    // Returns the delegate's answer; false without a delegate. The delegate stays alive during the call.
    template <class Question>
    bool ask(Question question) {
        Ptr<Ref> alive(m_delegateRef.get());
        return alive && question(*m_delegate);
    }
    TextFieldDelegate* m_delegate = nullptr;
    // `m_delegate` as a weak reference, since a field may be its own delegate.
    Weak<Ref> m_delegateRef;
    bool m_secure = false;
};

}  // namespace engine
