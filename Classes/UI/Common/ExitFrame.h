// A small question with OK and Cancel, for a fixed set of decisions; it pauses the tutorial.
#pragma once

#include <functional>

#include "Classes/UI/Base/FormBase.h"

class D_Canvas;

// 1 quits the game, 2 to 7 are guild decisions, 8 starts an arena fight, 9 says that the account has expired,
// 10 and 11 belong to the friends' panel. 0 is any other question.
using E_ExitFrameType = uint32_t;

class ExitFrame : public FormBase {
public:
    ExitFrame() : FormBase("Exit.xml") {}
    static ExitFrame* Instance() { return single<ExitFrame>(); }
    static constexpr E_ExitFrameType Other = 0;

    using Values = std::vector<long long>;
    // `who` is a name in the text of the question.
    void Show(E_ExitFrameType kind, const Values& values = {}, FormBase* caller = nullptr,
              const std::string& who = "");
    // Asks any other question, in front of the open screen. `then` is called after OK.
    void ask(const std::string& question, const std::function<void()>& then);
    void Close(bool animated = false) override;
    // Whether OK is highlighted, since the player has started this himself and loses nothing. Else Cancel is.
    bool prefersOk() const;

    // Set what OK and Cancel do. Features call them in their install functions.
    using Action = std::function<void(const Values&)>;
    static Action onOk(E_ExitFrameType kind, Action action);  // returns the previous action
    static void onCancel(E_ExitFrameType kind, Action action);

protected:
    void _initUI() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;

private:
    using FormBase::Show;
    void _okClick(D_Control*);
    void _cancelClick(D_Control*);
    void showCaller();
    void restoreReport();

    D_Label* m_message = nullptr;
    bool m_overReport = false;  // the battle report was open, and comes back after Cancel
    E_ExitFrameType m_kind = 0;
    Values m_values;
};
