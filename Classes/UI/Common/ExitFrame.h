// A small question with OK and Cancel. Guides pause while it is open.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Classes/UI/Base/FormBase.h"

// The questions. Each has its text in ExitFrame.cpp, except `AskOther`. No window asks `AskWakeGuildBoss`,
// `AskStartFight` or `AskOpenFriends` at present.
enum E_ExitFrameType : uint32_t {
    AskOther = 0,  // its text is given to `ExitFrame::ask`
    AskQuitGame = 1,
    AskLeaveGuild = 2,
    AskDismissGuild = 3,
    AskSendAwayMember = 4,
    AskHandOverGuild = 5,
    AskRaiseBuff = 6,  // a buff for the whole guild
    AskWakeGuildBoss = 7,
    AskStartFight = 8,  // on the Contest Green
    // --- Only in the partner's edition
    AskLogInAgain = 9,    // the device has noticed another account of the partner
    AskOpenFriends = 10,  // opens the panel with the friends in the partner's network
    AskRefuseGifts = 11   // refuses gifts from these friends from now on
};

class ExitFrame : public FormBase {
public:
    ExitFrame() : FormBase("Exit.xml") {}
    static ExitFrame* Instance() { return single<ExitFrame>(); }

    // What the actions of OK and Cancel need, such as the id of a guild's member.
    using Values = std::vector<long long>;
    // Asks a question. `caller`, if there is one, is shown again afterwards. `who` is a name in the text.
    void Show(E_ExitFrameType kind, const Values& values = {}, FormBase* caller = nullptr,
              const std::string& who = "");
    // Asks a question that has no kind of its own. `then` is called after OK.
    void ask(const std::string& question, const std::function<void()>& then);
    void Close(bool animated = false) override;
    // Whether OK is highlighted; else Cancel is.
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
    void restoreReport();  // shows the battle report again if the question was asked over it

    D_Label* m_message = nullptr;
    bool m_overReport = false;  // the battle report was open, and is shown again after Cancel
    E_ExitFrameType m_kind = AskOther;
    Values m_values;
};
