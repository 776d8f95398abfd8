// Shows what was in the parcels that the player has taken together.
#pragma once

#include <vector>

#include "Classes/Net/NetCenter/MailRecords.h"
#include "Classes/UI/Base/FittingWindow.h"
#include "Classes/UI/Base/FormBase.h"

class D_ListBox;

class EmailGetGoodAllAlertFrame : public FormBase {
public:
    EmailGetGoodAllAlertFrame() : FormBase("EmailGetGoodAllAlert.xml") {}
    static EmailGetGoodAllAlertFrame* Instance() { return single<EmailGetGoodAllAlertFrame>(); }

    // Opens the window. When the player closes it, the mail box opens again if it was open before.
    void InitItem(const std::vector<MailReward>& rewards);

protected:
    void _initUI() override;
    void _setText() override;
    void _closeClickEvt(D_Control*) override { closeToCaller(!m_caller); }
    bool isQuestion() override { return true; }  // even before it is known how many rewards there are

private:
    D_ListBox* m_rewards = nullptr;
    FittingWindow m_window;
};
