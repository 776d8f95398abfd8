// A small question with OK and Cancel, for a fixed set of decisions; it pauses the tutorial.
#pragma once

#include <functional>

#include "Classes/UI/Base/FormBase.h"

class D_Canvas;

// 1 quits the game, 2 to 7 are guild decisions, 8 starts an arena fight, 9 says that the account has expired,
// 10 and 11 belong to the friends' panel. 0 is whatever else can be agreed to.
using E_ExitFrameType = uint32_t;

class ExitFrame : public FormBase {
public:
    ExitFrame() : FormBase("Exit.xml") {}
    static ExitFrame* Instance() { return single<ExitFrame>(); }
    static constexpr E_ExitFrameType Other = 0;

    using Values = std::vector<long long>;
    // `who` stands in the question.
    void Show(E_ExitFrameType kind, const Values& values = {}, FormBase* caller = nullptr,
              const std::string& who = "");
    // Anything else that can be agreed to, over whatever is open.
    void ask(const std::string& question, const std::function<void()>& then);
    void Close(bool animated = false) override;
    // He has wished for it and loses nothing by it: yes stands out, elsewhere Cancel.
    bool prefersOk() const;

    // What OK and Cancel do; features install them from their front doors.
    using Action = std::function<void(const Values&)>;
    static Action onOk(E_ExitFrameType kind, Action action);  // gives back the one before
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
