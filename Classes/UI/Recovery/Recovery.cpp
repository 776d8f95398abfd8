// Installs the page of missed rewards, with its messages and questions.
#include "Classes/Logic/Recovery/Recovery.h"

#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/RecoveryMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/UI/Activity/CashRewardFrame.h"
#include "Classes/UI/Recovery/RecoveryPage.h"

void InstallRecovery() {
    Messages::on(*recovery, &Recovery::Server_RespInfo);
    auto made = std::make_unique<RecoveryPage>();
    Messages::on<MSG_RESP_RESOURCEBACK_GET>([page = made.get()](auto& m) {
        if (m.result == m.Given) page->fly(m.activity);  // before the offer is removed
        recovery->Server_RespGet(m);
    });
    Alerts::ok(AlertRecoveryOverflows, [](const AlertArgs& a) {
        const int64_t share = a[0], activity = a[1], price = a[2];
        if (share == HalfForFree) {
            RequestGetResourceRecovery(int(activity), HalfForFree);
            return true;
        }
        PaidActions::ask(PayCredits, int(price), PayRecovery, {activity}, a.caller);
        return false;  // the paying screen is shown again after the payment
    });
    PaidActions::on(PayRecovery, [](int activity) { RequestGetResourceRecovery(activity, AllForSparks); });
    Recovery::changed.listen([] {
        CashRewardFrame::Instance()->Refresh();
        City::recount(TipRewards);
    });
    CashRewardFrame::add(RecoveryTab, std::move(made));
}
