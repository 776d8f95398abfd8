// What was missed: its answers, its questions and its page.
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
        if (!m.result) page->fly(m.activity);
        recovery->Server_RespGet(m);
    });
    Alerts::ok(AlertRecoveryOverflows, [](const AlertArgs& a) {
        if (a[0])
            PaidActions::ask(PayCredits, int(a[2]), PayRecovery, {a[1]}, a.caller);
        else
            RequestGetResourceRecovery(int(a[1]), false);
        return !a[0];
    });
    PaidActions::on(PayRecovery, [](const PaidArgs& a) { RequestGetResourceRecovery(int(a[0]), true); });
    Recovery::changed.listen([] {
        CashRewardFrame::Instance()->Refresh();
        City::recount(TipRewards);
    });
    CashRewardFrame::add(RecoveryTab, std::move(made));
}
