// What all parcels together have brought.
#pragma once

#include <vector>

#include "Classes/Net/MailRecords.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/UpperPart.h"

class D_ListBox;

class EmailGetGoodAllAlertFrame : public FormBase {
public:
    EmailGetGoodAllAlertFrame() : FormBase("EmailGetGoodAllAlert.xml") {}
    static EmailGetGoodAllAlertFrame* Instance() { return single<EmailGetGoodAllAlertFrame>(); }

    void InitItem(const std::vector<MailReward>& rewards);

protected:
    void _initUI() override;
    void _setText() override;

private:
    void fitRows();

    D_ListBox* m_rewards = nullptr;
    UpperPart m_title, m_rows;
    int m_height = 0;
};
