// What players say, send and show to each other.
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Chat/Contacts.h"
#include "Classes/Logic/Chat/SharedHeroes.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/UI/Chat/ChatHeroInfoFrame.h"
#include "Classes/UI/Chat/EmojiWorldFrame.h"
#include "Classes/UI/Friends/InvitationNotifysFrame.h"
#include "Classes/UI/Friends/VkInvitesFrame.h"
#include "Classes/UI/Mail/BattleNoticeFrame.h"
#include "Classes/UI/Mail/EmailGetGoodAllAlertFrame.h"
#include "Classes/UI/Partner/SocialFrame.h"
#include "tools/sheet/samples/All.h"

// The texts with the names of simulated players.
enum : uint32_t { CousinPim = 995001, MotherCrumb = 995007, OttoLid = 995008, NanTeasel = 995011 };

Samples peopleSamples() {
    static const auto hero = [] { return GetMainPlayer()->GetHeroList().begin()->second; };
    return {
        {"ChatFrame",
         [] {
             ChatFrame::Instance()->Show();
             ChatFrame::Instance()->DoExpand(true);
         }},
        {"ChatHeroInfoFrame",
         [] {
             ChatFrame::Instance()->Show();
             ChatHeroInfoFrame::Instance()->Show(snapshotOf(*hero()), ChatFrame::Instance());
         }},
        {"EmojiWorldFrame",
         [] {
             ChatFrame::Instance()->Show();
             ChatFrame::Instance()->DoExpand(true);
             EmojiWorldFrame::Instance()->Show(
                 ChatFrame::Instance()->get<D_Canvas>("Panel.CanvasFrame.CanvasEmoji"),
                 MSG_REQUEST_SOCIAL_CHAT::World);
         }},
        {"InvitationNotifysFrame",
         [] {
             InvitationNotifysFrame::Instance()->PrivateChat(2002, GetTextInfo(MotherCrumb));
             for (uint32_t words : {994102, 994112}) playerContacts->say(2002, GetTextInfo(words));
         }},
        {"EmailGetGoodAllAlertFrame",
         [] {
             EmailGetGoodAllAlertFrame::Instance()->InitItem({{900, 0, RewardMoney, 0},
                                                              {2, Hourglass5, MailReward::Item, 0},
                                                              {5, 211, MailReward::HeroSoul, 0},
                                                              {1, 243, MailReward::AwakenedHero, 0},
                                                              {1, 40001, MailReward::Pet, 0},
                                                              {30, 0, RewardCredits, 0}});
         }},
        {"BattleNoticeFrame",
         [] {
             // The servers have reports of the first two.
             const std::pair<std::string, int> callers[] = {{GetTextInfo(OttoLid), 1'500},
                                                            {GetTextInfo(NanTeasel), 25'200},
                                                            {"Sir Puddle of the Lower Marsh", 40'000}};
             MSG_RESP_BATTLEEMAILNOTICE m{{}, 0, {}};
             for (const auto& [name, age] : callers) {
                 auto& attack = m.attacks[m.count++];
                 setText(attack.name, name);
                 attack.battlePower = 18'400 * m.count;
                 attack.age = age;
             }
             Messages::dispatch(Message(m));
             BattleNoticeFrame::Instance()->Show();
         }},
        {"SocialFrame",
         [] {
             MSG_RESP_FRIENDRANK m{};
             m.pages = 3;
             m.count = 7;
             m.ownRank = 3;
             for (int i = 0; i < m.count; ++i) {
                 m.friends[i].userId = i == 2 ? GetMainPlayer()->GetUserId() : 2001 + i;
                 setText(m.friends[i].name, GetTextInfo(CousinPim));
                 m.friends[i].battlePower = 90'000 - 7'000 * i;
                 m.platforms[i] = uint8_t(i % 4 + 1);
             }
             SocialFrame::Instance()->DoExpand(true);
             Messages::dispatch(Message(m));
         }},
        {"VkInvitesFrame",
         [] {
             PlatformImpl::getInstance()->VKInviteFriend();
             VkInvitesFrame::Instance()->DoExpand(true);
         }},
    };
}
