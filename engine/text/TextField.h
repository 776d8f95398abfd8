// A label that the keyboard types into.
#pragma once

#include "engine/scene/Keys.h"
#include "engine/text/Label.h"

namespace engine {

class TextField;

// Each answer of true means "refused", or "handled": the field changes nothing itself. Lengths are bytes.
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
    // False without a delegate, who stays until it has answered.
    template <class Question>
    bool ask(Question question) {
        Ptr<Ref> alive(m_delegateRef.get());
        return alive && question(*m_delegate);
    }
    TextFieldDelegate* m_delegate = nullptr;
    Weak<Ref> m_delegateRef;
    bool m_secure = false;
};

}  // namespace engine
