// Installs the player's mail.
#include "Classes/Logic/Mail/Mail.h"

#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Racing/RacingFriends.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Battle/BattleReportFrame.h"
#include "Classes/UI/Mail/BattleNoticeFrame.h"
#include "Classes/UI/Mail/EmailFrame.h"
#include "Classes/UI/Mail/EmailGetGoodAllAlertFrame.h"
#include "Classes/UI/Mail/NoticeEmailFrame.h"

namespace {

EmailFrame* box() { return EmailFrame::Instance(); }

// Shows a report that the player has requested in the mail box, or that follows a replay.
void showReport(const MSG_RESP_READEMAIL& report) {
    if (!box()->asksFor(report.id)) return;
    if (GameLogic::Instance()->GetState() == StateRaidReplay)
        BattleFrame::Instance()->Close();
    else if (!box()->IsShow())
        return;
    BattleReportFrame::Instance()->Show(report);
}

void followMail() {
    Mail::cleared.listen([] { box()->ResetAll(); });
    Mail::countsChanged.listen([] { box()->Refresh(); });
    Mail::reportsBegin.listen([] { box()->forgetReports(); });
    Mail::reportCame.listen([](const MSG_RESP_EMAILINFO_TEMP& report) { box()->AppendItem(report); });
    Mail::parcelTaken.listen([](int32_t parcel) { box()->flyParcel(parcel); });
    Mail::parcelGone.listen([](int32_t parcel) { box()->RemoveGoodsItem(parcel); });
    Mail::unpacked.listen([](const std::vector<MailReward>& rewards) {
        playerNotices->tell([=] { EmailGetGoodAllAlertFrame::Instance()->InitItem(rewards); },
                            {"EmailFrame", "EmailGetGoodAllAlertFrame"});
    });
    RacingFriends::onChange([](int64_t friendId) { box()->ReflashVelmoraFriendInfo(friendId); });
}

}  // namespace

void InstallMail() {
    Mail* mail = &*playerMail;
    followMail();
    Screens::add("BattleNoticeFrame", [] { return BattleNoticeFrame::Instance(); });
    Screens::add("EmailFrame", [] { return EmailFrame::Instance(); });
    Screens::add("EmailGetGoodAllAlertFrame", [] { return EmailGetGoodAllAlertFrame::Instance(); });

    Messages::on<MSG_RESP_EMAILINFO>([=](auto& m) {
        mail->Server_RespEmailInfo(m);
        BattleNoticeFrame::Instance()->showReports();
    });
    Messages::on<MSG_RESP_READEMAIL>(showReport);
    Messages::on(*mail, &Mail::Server_RespGoodsEmail);
    Messages::on(*mail, &Mail::Server_RespNewEmailNotice);
    Messages::on(*mail, &Mail::Server_RespBattleEmailNotice);
    Messages::on<MSG_RESP_NOTICEEMAIL>([=](auto& m) {
        mail->Server_RespNoticeEmail(m);
        if (!Screens::isWindowOpen()) playerNotices->tell([] { NoticeEmailFrame::Instance()->Show(); });
    });
    Messages::on<MSG_RESP_GOODSEMAILINFO>([=](auto& m) {
        mail->Server_RespGoodsEmailInfo(m);
        box()->ReflashGoodsItems();
    });
    Messages::on(*mail, &Mail::Server_RespAutoEmailGoods);
    // Replays are played from videos. The streamed form of a replay is ignored.
    for (uint16_t streamed : {2055, 2056, 2057}) Messages::on(streamed, [] {});

    PlayerHub::on(PlayerHub::Snapshot::Mail, [=](const MSG_RESP_ROLEINFO& role) { mail->fill(role); });
    PlayerHub::on(PlayerHub::Tick::Mail, [](float seconds) { box()->Update(seconds); });
    Notices::on(Notices::Attacks,
                [=] { return mail->attacks().count > 0 && Notices::open("BattleNoticeFrame"); });
    GameLogic::onSwitch([](const GameStateInfo&, const GameStateInfo& to) {
        if (to.state != StateMainCity) BattleNoticeFrame::Instance()->Close();
    });
    City::addCounter(TipMail, [=] {
        const size_t races = IsVelmoraVersion() ? racingFriends->offers.size() : 0;
        const int64_t all = int64_t(races) + mail->newCount() + mail->parcelCount();
        return int(std::min<int64_t>(all, INT32_MAX));
    });
    VideoFileManager::Instance()->ReplayBack[VideoOfMail] = [](int result) { box()->ReplayBack(result); };
}
