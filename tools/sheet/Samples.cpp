#include "tools/sheet/Samples.h"

#include <set>

#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/ItemShops.h"
#include "Classes/Logic/BestOfThree/BestOfThree.h"
#include "Classes/Logic/Championship/Player_HeroChampionship.h"
#include "Classes/Logic/Chat/Contacts.h"
#include "Classes/Logic/Chat/SharedHeroes.h"
#include "Classes/Logic/Coop/CoopBattle.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Gifts/LimitedPacks.h"
#include "Classes/Logic/Goblin/Player_Npc.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/RewardTask/RewardTasks.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/Start/InfoFeeds.h"
#include "Classes/Logic/TeamDefend/GuardTown.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Logic/TeamDungeon/TeamDungeon.h"
#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/Logic/Uncharted/Player_Uncharted.h"
#include "Classes/Logic/Uncharted/UnchartedPlayer.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/GiftRecords.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Net/NetCenter/BestOfThreeMessages.h"
#include "Classes/Net/NetCenter/GuildBattleMessages.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Net/NetCenter/RewardTaskMessages.h"
#include "Classes/Net/NetCenter/TeamDungeonMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Activity/OnlineAwardFrame.h"
#include "Classes/UI/Bag/AutoOpenGiftPopFrame.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Bag/ItemBatchBuyPopFrame.h"
#include "Classes/UI/Bag/ItemInfoAlertFrame.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Bag/ItemUsePopFrame.h"
#include "Classes/UI/Barracks/BarracksAllFrame.h"
#include "Classes/UI/Barracks/BarracksFrame.h"
#include "Classes/UI/Battle/BattleReportFrame.h"
#include "Classes/UI/BestOfThree/Best3BattleReportFrame.h"
#include "Classes/UI/Camp/CampBattleReportFrame.h"
#include "Classes/UI/Camp/CampDungeonRewardPopFrame.h"
#include "Classes/UI/Championship/HeroChampionshipEditFrame.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/UI/Chat/ChatHeroInfoFrame.h"
#include "Classes/UI/Chat/EmojiWorldFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Common/InfoHelpFrame.h"
#include "Classes/UI/Common/TipFrames.h"
#include "Classes/UI/Coop/InviteMultiPveFrame.h"
#include "Classes/UI/Coop/MultiBattleFrame.h"
#include "Classes/UI/Coop/MultiPveBattleFrame.h"
#include "Classes/UI/Coop/MultiPveReportFrame.h"
#include "Classes/UI/Defence/DefensiveBattleReportFrame.h"
#include "Classes/UI/Festivals/FestExchangePopFrame.h"
#include "Classes/UI/Festivals/FestivalHeroSelectFrame.h"
#include "Classes/UI/Friends/InvitationNotifysFrame.h"
#include "Classes/UI/Friends/VkInvitesFrame.h"
#include "Classes/UI/Gifts/LimPackAlertFrame.h"
#include "Classes/UI/Goblin/NpcAlertFrame.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/GuildDomain/CD_BuildingFrame.h"
#include "Classes/UI/GuildDomain/CD_BuildingShopFrame.h"
#include "Classes/UI/GuildDomain/CD_GuildDefendBattleFrame.h"
#include "Classes/UI/GuildDomain/CD_GuildDefendFrame.h"
#include "Classes/UI/GuildDomain/CD_HeroFrame.h"
#include "Classes/UI/GuildDomain/CD_HeroPromotionFrame.h"
#include "Classes/UI/GuildDomain/CD_HeroRecruitFrame.h"
#include "Classes/UI/GuildDomain/CD_HeroSiteFrame.h"
#include "Classes/UI/GuildDomain/CD_MainFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaResearchFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaShopFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareHouseFrame.h"
#include "Classes/UI/HeroManual/HeroSkinChangeFrame.h"
#include "Classes/UI/Heroes/HeroAwakeFrame.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroHandleFrame.h"
#include "Classes/UI/Heroes/HeroPeakLevelBookFrame.h"
#include "Classes/UI/Heroes/HeroPromotionFrame.h"
#include "Classes/UI/Heroes/HeroSiteFrame.h"
#include "Classes/UI/Heroes/HeroTotemFrame.h"
#include "Classes/UI/Heroes/HeroTowerFrame.h"
#include "Classes/UI/Interlude/InterludeCloudFrame.h"
#include "Classes/UI/Login/AnnounceFrame.h"
#include "Classes/UI/Mail/BattleNoticeFrame.h"
#include "Classes/UI/Mail/EmailGetGoodAllAlertFrame.h"
#include "Classes/UI/Partner/SocialFrame.h"
#include "Classes/UI/Pets/PetFrame.h"
#include "Classes/UI/RewardTask/DraughtFrame.h"
#include "Classes/UI/RewardTask/RewardAlertFrame.h"
#include "Classes/UI/Runes/ComposeHeroPosyFrame.h"
#include "Classes/UI/SandTable/STAlertFrame.h"
#include "Classes/UI/SandTable/STMainFrame.h"
#include "Classes/UI/SandTable/ST_BossFrame.h"
#include "Classes/UI/SandTable/ST_EventShopFrame.h"
#include "Classes/UI/SandTable/ST_StreasureChestFrame.h"
#include "Classes/UI/SandTable/SandTableMonsterBattleReportFrame.h"
#include "Classes/UI/Shop/BuySkinFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Shop/PayItemAlertFrame.h"
#include "Classes/UI/Shop/PayWithItemFrame.h"
#include "Classes/UI/Shop/SceneSkinAlertFrame.h"
#include "Classes/UI/SignIn/PaySignAlertFrame.h"
#include "Classes/UI/SoulArms/SoulArmsPromotionFrame.h"
#include "Classes/UI/TeamDefend/TeamDefendFrame.h"
#include "Classes/UI/TeamDungeon/TeamDungeonBattleReportFrame.h"
#include "Classes/UI/TeamDungeon/TeamDungeonFrame.h"
#include "Classes/UI/Town/BuildEvolutionFrame.h"
#include "Classes/UI/Town/BuildUpgradeAddTimeFrame.h"
#include "Classes/UI/Town/BuildUpgradeFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/UI/Uncharted/UNC_AlertFrame.h"
#include "Classes/UI/Uncharted/UNC_BattleReportFrame.h"
#include "Classes/UI/Uncharted/UNC_MainFrame.h"
#include "Classes/UI/WorldBoss/WorldBossBattleReportFrame.h"
#include "Classes/UI/WorldBoss/WorldBossHelpFrame.h"
#include "Classes/UI/WorldBoss/WorldBossRankFrame.h"
#include "Classes/UI/WorldBoss/WorldBossRewardAlertFrame.h"
#include "Classes/UI/WorldBoss/WorldBossTrickFrame.h"
#include "Classes/Widgets/D_Frame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/support/Defeat.h"
#include "tools/sheet/Play.h"

using namespace engine;

namespace {

// The first field of a kind with something on it, its map having been built.
int field(SandTableField::Kind kind) {
    PuzzlePlayer* player = GetPuzzlePlayer();
    if (GameLogic::Instance()->GetState() != StateSandTable) GetMainPlayer()->GoToPuzzle();
    until([player] { return player->IsOperateable(); });
    until([player, kind] {
        for (const auto& [cell, field] : player->fields())
            if (field->GetType() == kind && field->IsActive()) return true;
        return false;
    });
    for (const auto& [cell, field] : player->fields())
        if (field->GetType() == kind && field->IsActive()) return cell;
    return 0;
}

// A chest, a pedlar and a boss, all at once.
void bringGuests() {
    MSG_RESP_SANDTABLEADVANCEDEVENT m{};
    m.cell = -1;
    m.hasChest = 1;
    m.chests[0] = {int16_t(field(SandTableField::Monster)),
                   ChestInfo::Offered,
                   0,
                   {20, 60, 150},
                   3700,
                   0,
                   {{0, 1, 16, 4}}};
    m.boss = {5000, 2, 120'000, 84'000, 700, 3};
    m.shopSeconds = 4000;
    m.goodsCount = 6;
    for (uint16_t i = 0; i < 6; ++i)
        m.goods[i] = {i, uint16_t(i % 2 ? 71 + i / 2 : 16 + i / 2), 2, uint16_t(i + 1), 700, i == 3, {}};
    Messages::dispatch(Message(m));
}

// Where somebody waits on the moor; the floor has been built.
int onMoor(UnchartedField::Kind kind) {
    UnchartedPlayer* player = UnchartedPlayer::Instance();
    if (GameLogic::Instance()->GetState() != StateUnchartedMap) Player_Uncharted::Instance()->GoToUncharted();
    until([player] { return player->IsOperateable() && !InterludeCloudFrame::Instance()->IsShow(); });
    for (int cell = 0; cell < PuzzleMapRegion::Cells; ++cell)
        if (const UnchartedField* field = player->GetField(cell); field && field->kind() == kind) return cell;
    return 0;
}

// He has had enough of everything, and the player has his share.
void beatWorldBoss() {
    MSG_RESP_WORLDBOSS_INFO info{};
    info.isOpen = info.leaderIsOpen = info.leader = 1;
    for (int activity = 0; activity < WBLeader; ++activity) {
        info.completed[activity] = 1;
        info.rate[activity] = 100;
    }
    MSG_RESP_WORLDBOSS_SELF self{};
    self.rank[WBTrick] = 2;
    Messages::dispatch(Message(info));
    Messages::dispatch(Message(self));
}

MSG_RESP_SAND_TABLE_BATTLE_RESULT wonAtTable() {
    return {{}, 3, 1, 0, 72, 0, 1, 3, 0, {{1, 0, 250}, {4, 0, 4000}, {3, 0, 45}}, 2, {}};
}

MSG_RESP_FINISHBATTLE fought(uint8_t result, int32_t money, int32_t honor) {
    MSG_RESP_FINISHBATTLE battle{};
    battle.result = result;
    battle.experience = 120, battle.money = money, battle.honor = honor;
    std::strcpy(battle.units, "211,1#2,6;1,14#2,9;;");
    battle.campRewardCount = 2;
    battle.campRewards[0] = {3, 0, 20}, battle.campRewards[1] = {1, 0, 4'000};
    return battle;
}

// Against the first neighbour who is found.
void raid() {
    if (GameLogic::Instance()->GetState() == StateRaid) return;
    Screens::show("GameFrame");
    guide::press("GameFrame", "AttackCanvas.AttackImg")();
    guide::press("GameFrame", "ShowAttackMoreBtnCanvas.AttackCanvas")();
    until([] { return GameLogic::Instance()->GetState() == StateRaid; }, 300);
    frames(30);
}

void showBattle(uint8_t result, int32_t money, int32_t honor) {
    raid();
    BattleReportFrame::Instance()->Show(fought(result, money, honor));
    constexpr int joy = 60;  // it comes up when the winners have been seen
    frames(joy);
}

// On the hill of the player's own club.
Building* onClubHill(int house) {
    if (GameLogic::Instance()->GetState() == StateGuildDefend)
        GameStateMgr::Instance()->PopGameState(StateGuildDefend);
    if (GameLogic::Instance()->GetState() != StateGuildDomain) {
        if (!Guild::isMember()) foundClub();
        until([] { return Guild::isMember(); });
        say("");  // that it has been founded
        GetConsortiaPlayer()->GoToDomain(Guild::record());
    }
    until([] { return GetConsortiaPlayer()->isOpen(); });
    return GetConsortiaPlayer()->GetBuilding(house);
}
uint32_t clubGuide() {
    onClubHill(1);
    return uint32_t(GetConsortiaPlayer()->GetHeroList().begin()->first);
}

// A night there, with somebody on the porch, when the first monsters have come.
void fightOnClubHill() {
    constexpr int32_t porch = 7;
    ConsortiaPlayer* hill = GetConsortiaPlayer();
    Building* site = onClubHill(porch);
    hill->MyRequestSetGuildHeroBase(porch, hill->GetHeroList().begin()->second);
    until([=] { return site->GetStored() != 0; });
    hill->defence.MyRequestGuildDefend(Guild::record().defendLevel);
    until([] { return CD_GuildDefendBattleFrame::Instance()->IsShow(); });
    frames(900);
}

// On the season's ground, with three heroes and something for the first of them.
void layOutChampionship() {
    RequestHeroChampionshipInfo();
    until([] { return playerChampionship->IsHeroChampionshipOpen(); });
    playerChampionship->GotoEdit();
    HeroChampionshipEditFrame* editor = HeroChampionshipEditFrame::Instance();
    until([=] { return editor->IsShow(); });
    auto* ground = SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Territory);
    for (int i = 0, cell = 0; i < 3 && cell < 60; ++cell) {
        const CellTypeInfo* square = ground->GetCellTypeInfoByCamp(1, cell);
        if (!square) continue;
        editor->tapEntry(HeroChampionshipEditFrame::Heroes, i++);
        editor->SendHero({}, square);
    }
    editor->equip(HeroChampionshipEditFrame::Talents, 0);
    editor->tapEntry(HeroChampionshipEditFrame::Talents, 0);
}

// The player brings his first heroes.
void gatherTeam() {
    HeroLineups teams{};
    size_t cell = 0;
    for (auto [id, hero] : GetMainPlayer()->GetHeroList())
        if (hero->GetHeroInfo() && !hero->GetHeroInfo()->UnFight && cell < 5) teams[0][cell++] = int32_t(id);
    CHeroTeamMgr::Instance()->UpdateTeam(TeamInDungeon, teams, false);
    CHeroTeamMgr::Instance()->SetTeamDungeonTeam(1);
}

// The room sets out, and is in the middle of it.
void fightTogether(void (*ready)(), E_Game_State battle) {
    ready();
    until([=] { return GameLogic::Instance()->GetState() == battle; });
    waitFor(10);
}
void seeReport() {
    until([] {
        defeat(GameLogic::Instance()->GetState() == StateTeamDungeon ? CampDefender : CampAttacker);
        return TeamDungeonBattleReportFrame::Instance()->IsShow();
    });
    waitFor(7);
}

// The war of the clubs, while it goes on.
void lookAtForts() {
    if (!Guild::isMember()) foundClub();
    until([] { return Guild::isMember(); }, 300);
    auto* war = ConsortiaTerritoryMgr::Instance();
    war->MyRequestTerritoryTime();
    until([=] { return war->time().phase == ConsortiaTerritoryMgr::Fights; }, 300);
    war->GotoTerritoryWorld();
    until([] { return Screens::isShown("TerritoryFrame"); }, 300);
    frames(60);
}

// A season of best of three, with somebody on each card.
void lineUpThree() {
    BestOfThree* season = BestOfThree::Instance();
    season->GoToBest3Racing();
    until([=] { return season->GetBest3EmptyLineup() >= 0; }, 300);
    Best3Lineups teams{};
    std::set<int> families;  // nobody's cousin fights beside him
    for (auto [id, hero] : GetMainPlayer()->GetHeroList()) {
        const T_HeroInfo* kind = hero->GetHeroInfo();
        if (families.size() == teams.size() || !kind || kind->UnFight) continue;
        if (!families.insert(kind->Mark).second) continue;
        Best3Lineup& team = teams[families.size() - 1];
        team.count = 1;
        team.heroes[0].id = uint8_t(id);
        team.heroes[0].position = 5;
    }
    season->SetBest3Lineup(teams, true);
    until([=] { return season->info.rank != 0; }, 300);
    Screens::close("Best3TeamFrame", false);
    Screens::show("Best3RacingFrame");
}

// A game of the fair, as one comes to it.
void playAtFair(int mark, const std::string& game) {
    constexpr const char* fair = "ActivityExFrame";
    Screens::show(fair);
    const D_Frame* page = Screens::get(fair)->layout();
    if (!page) return;
    until([=] { return page->Find<D_ListBox>("LeftCanvas.AcListBox")->Count() > 0; }, 300);
    guide::press(fair, "TopCanvs.Btn_2")();
    guide::press(guide::row(fair, "LeftCanvas.AcListBox", "ItemCanvs", mark))();
    const std::string content = "RightCanvas.ContentCanvas";
    until([=] { return page->Find(content)->isVisible(); }, 300);
    guide::press(fair, content + "." + game + "Canvas.Btn")();
    frames(10);
}

enum : uint32_t {
    TextSoupClub = 994127,
    TextUmbrellas = 994129,
    TextMoth = 994130,
    TextFairOpens = 994273,
    TextFair = 994281
};

// What the operators say, in a window that is open already.
void announce(E_AnnounceType type, const std::string& text) {
    AnnounceFrame* window = AnnounceFrame::Instance();
    window->Close();
    window->SetAnnounce(text);
    window->Show(type);
}

}  // namespace

void foundClub() {
    constexpr uint32_t TextNotice = 994103;
    RequestCreateConsortia("Ladle Lovers", GetTextInfo(TextNotice), 37, 500);
}

const std::map<std::string, void (*)()>& samples() {
    static const auto building = [](int kind) { return GetMainPlayer()->GetBuildingByBaseId(uint8_t(kind)); };
    static const auto hero = [] { return GetMainPlayer()->GetHeroList().begin()->second; };
    static const std::map<std::string, void (*)()> all = {
        {"AlertFrame", [] { AlertFrame::Instance()->Show(AlertNoSparks); }},
        {"CD_BuildingFrame", [] { CD_BuildingFrame::Instance()->Show(onClubHill(1), true); }},
        {"CD_BuildingShopFrame", [] { onClubHill(1), CD_BuildingShopFrame::Instance()->Show(); }},
        {"CD_GuildDefendBattleFrame", fightOnClubHill},
        {"CD_GuildDefendFrame", [] { onClubHill(1), CD_GuildDefendFrame::Instance()->Show(); }},
        {"CD_HeroFrame", [] { CD_HeroFrame::Instance()->ShowHeroInfo(clubGuide()); }},
        {"CD_HeroPromotionFrame", [] { CD_HeroPromotionFrame::Instance()->Show(clubGuide()); }},
        {"CD_HeroRecruitFrame", [] { onClubHill(1), CD_HeroRecruitFrame::Instance()->Show(); }},
        {"CD_HeroSiteFrame", [] { CD_HeroSiteFrame::Instance()->Show(onClubHill(7)); }},
        {"CD_MainFrame",
         [] {
             Building* hall = onClubHill(1);
             CD_MainFrame::Instance()->Show();
             GetConsortiaPlayer()->PickUpGameObject(hall, false);
         }},
        {"ConsortiaViewFrame",
         [] {
             if (!Guild::isMember()) foundClub();
             until([] { return Guild::isMember(); });
             say("");  // that it has been founded
             Screens::show("MyConsortiaFrame");
             constexpr int32_t soupClub = 1;
             RequestConsortiaInfo(soupClub);
             until([] { return Screens::isShown("ConsortiaViewFrame"); });
         }},
        {"ConsortiaResearchFrame", [] { onClubHill(1), ConsortiaResearchFrame::Instance()->Show(); }},
        {"ConsortiaShopFrame", [] { onClubHill(1), ConsortiaShopFrame::Instance()->Show(); }},
        {"ConsortiaWelfareHouseFrame", [] { onClubHill(1), ConsortiaWelfareHouseFrame::Instance()->Show(); }},
        {"BarracksAllFrame",
         [] {
             GetMainPlayer()->lostSoldiers[building(3)->GetID()] = {{1, 3}, {2, 2}};
             BarracksAllFrame::Instance()->Show();
         }},
        {"BarracksFrame", [] { BarracksFrame::Instance()->Show(building(3)->GetID()); }},
        {"BuySkinFrame", [] { BuySkinFrame::Instance()->Show(7, BuySkinWithPaint); }},
        {"BuildEvolutionFrame",
         [] {
             if (Building* tower = building(8)) BuildEvolutionFrame::Instance()->Show(tower);
         }},
        {"BuildUpgradeAddTimeFrame",
         [] {
             building(4)->SetWorkTime(7000);
             BuildUpgradeAddTimeFrame::Instance()->ShowBuilding(building(4));
         }},
        {"BuildUpgradeFrame", [] { BuildUpgradeFrame::Instance()->Show(building(3), true); }},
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
                 ChatFrame::Instance()->get<D_Canvas>("Panel.CanvasFrame.CanvasEmoji"), 7, -1);
         }},
        {"InvitationNotifysFrame",
         [] {
             InvitationNotifysFrame::Instance()->PrivateChat(2002, "Mother Crumb");
             for (uint32_t words : {994102, 994112}) playerContacts->say(2002, GetTextInfo(words));
         }},
        {"EmailGetGoodAllAlertFrame",
         [] {
             EmailGetGoodAllAlertFrame::Instance()->InitItem({{900, 0, 1, 0},
                                                              {2, 16, MailReward::Item, 0},
                                                              {5, 211, MailReward::HeroSoul, 0},
                                                              {1, 243, MailReward::AwakenedHero, 0},
                                                              {1, 40001, MailReward::Pet, 0},
                                                              {30, 0, 10, 0}});
         }},
        {"BattleReportFrame", [] { showBattle(100, 19'450, 50); }},
        {"CampBattleReportFrame", [] { CampBattleReportFrame::Instance()->Show(fought(100, 0, 0)); }},
        {"DefensiveBattleReportFrame",
         [] {
             DefensiveBattleReportFrame::Instance()->Show(DefensiveBattleReportFrame::Won, 300, 16'000, 600,
                                                          4);
         }},
        {"BattleNoticeFrame",
         [] {
             // The servers have reports of the first two.
             constexpr std::pair<const char*, int> callers[] = {
                 {"Otto Lid", 1'500}, {"Nan Teasel", 25'200}, {"Sir Puddle of the Lower Marsh", 40'000}};
             MSG_RESP_BATTLEEMAILNOTICE m{{}, 0, {}};
             for (auto [name, age] : callers) {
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
                 setText(m.friends[i].name, "Cousin Pim");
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
        {"EventHelpFrame", [] { EventHelpFrame::Instance()->Show(nullptr, EventHelpRacing); }},
        {"ExitFrame", [] { ExitFrame::Instance()->Show(1); }},
        {"LeagueFrame",
         [] {
             GetMainPlayer()->leagueWins = 4;  // flags, a lit town, and some in the dusk
             Screens::show("LeagueFrame");
         }},
        {"GetRewardFrame",
         [] {
             GetRewardFrame::Instance()->Show({.rewards = {{RewardItem, 16, 3}, {RewardMoney, 0, 900}}});
         }},
        {"HeroHandleFrame", [] { HeroHandleFrame::Instance()->goShow(hero()->GetID(), HandleExp); }},
        {"HeroAwakeFrame", [] { HeroAwakeFrame::Instance()->Show(GetMainPlayer()->GetHeroById(9)); }},
        {"HeroPeakLevelBookFrame", [] { HeroPeakLevelBookFrame::Instance()->goShow(10, nullptr); }},
        {"FestExchangePopFrame", [] { FestExchangePopFrame::Instance()->Show(1, 4); }},
        {"FestivalHeroSelectFrame",
         [] {
             FestivalHeroSelectFrame::Instance()->Show({241, 1, 1}, 0);
         }},
        {"LimPackAlertFrame",
         [] {
             RequestTriggerGiftLack(uint32_t(hero()->GetID()), MSG_REQUEST_TRIGGERGIFT_LACK::Promotion);
             until([] { return limitedPacks->announced(); });
             LimPackAlertFrame::Instance()->Show();
         }},
        {"HeroTotemFrame", [] { HeroTotemFrame::Instance()->Show(building(76)); }},
        {"HeroTowerFrame",
         [] {
             for (auto [id, house] : GetMainPlayer()->GetBuildingList())
                 if (house->isA(HouseKind::BoltTower)) return HeroTowerFrame::Instance()->Show(house);
         }},
        {"HeroPromotionFrame", [] { HeroPromotionFrame::Instance()->Show(hero()); }},
        {"ItemInfoPopFrame", [] { ItemInfoPopFrame::Instance()->Show(1, 16, 3, {}); }},
        {"ItemUsePopFrame", [] { ItemUsePopFrame::Instance()->UseItem(UsePlainly, 16); }},
        {"NormalHelpFrame", [] { NormalHelpFrame::Instance()->Show(nullptr, HelpRecruit); }},
        {"MultiPveReportFrame", [] { MultiPveReportFrame::Instance()->ShowResult(); }},
        {"PaySignAlertFrame",
         [] {
             PaySignAlertFrame::Instance()->Show(3, 20, {{RewardItem, 16, 2}, {RewardMoney, 0, 5'000}});
         }},
        {"PayAlertFrame", [] { PayAlertFrame::Instance()->DoPay(PayCredits, 40, PayHeroPlace, {}); }},
        {"PayItemAlertFrame", [] { PayItemAlertFrame::Instance()->DoPay(PayItemFromShop, nullptr); }},
        {"PayWithItemFrame",
         [] {
             PayWithItemFrame::Instance()->DoPay(PayWithItemBuild, {16, 3, 61, 0, 0});
         }},
        {"ResTipInfoPopFrame", [] { ResTipInfoPopFrame::Instance()->Show(1); }},
        {"SceneSkinAlertFrame", [] { SceneSkinAlertFrame::Instance()->Show(7); }},
        {"STAlertFrame", [] { STAlertFrame::Instance()->ShowUpgradeInfo(field(SandTableField::Resource)); }},
        {"STL_EventInfoFrame",
         [] { Screens::show("STL_EventInfoFrame", {.kind = field(SandTableField::Event)}); }},
        {"STL_SrResBuildFrame",
         [] { Screens::show("STL_SrResBuildFrame", {.kind = field(SandTableField::Shared)}); }},
        {"STMainFrame",
         [] {
             const int find = field(SandTableField::Event);
             STMainFrame::Instance()->Show();
             GetPuzzlePlayer()->PickUpMapCell(find);
         }},
        {"ST_BossFrame", [] { bringGuests(), ST_BossFrame::Instance()->Show(); }},
        {"ST_EventShopFrame", [] { bringGuests(), ST_EventShopFrame::Instance()->Show(); }},
        {"ST_StreasureChestFrame", [] { bringGuests(), ST_StreasureChestFrame::Instance()->Show(); }},
        {"SoulArmsPromotionEffectFrame",
         [] {
             constexpr uint16_t umbrella = 4;
             SoulArmsPromotionEffectFrame::Instance()->RespAdvanceSuccess({.id = umbrella});
         }},
        {"SandTableMonsterFrame",
         [] { Screens::show("SandTableMonsterFrame", {.kind = field(SandTableField::Monster)}); }},
        {"SandTableMonsterBattleReportFrame",
         [] { SandTableMonsterBattleReportFrame::Instance()->Show(wonAtTable()); }},
        {"UNC_AlertFrame",
         [] { onMoor(UnchartedField::Exit), UNC_AlertFrame::Instance()->Show(UNC_AlertFrame::FloorReset); }},
        {"UNC_BattleReportFrame",
         [] {
             onMoor(UnchartedField::Boss);
             UNC_BattleReportFrame::Instance()->Show({{}, 1, 300, {}, 201, 2, 1, 1, 0});
         }},
        {"UNC_BossFrame", [] { Screens::show("UNC_BossFrame", {.kind = onMoor(UnchartedField::Boss)}); }},
        {"UNC_MainFrame",
         [] {
             const int cell = onMoor(UnchartedField::Monster);
             UNC_MainFrame::Instance()->Show();
             UnchartedPlayer::Instance()->PickUpMapCell(cell);
         }},
        {"UNC_MonsterFrame",
         [] { Screens::show("UNC_MonsterFrame", {.kind = onMoor(UnchartedField::Monster)}); }},
        {"HeroChampionshipEditFrame", layOutChampionship},
        {"HeroChampionshipBattleFrame",
         [] {
             layOutChampionship();
             HeroChampionshipEditFrame::Instance()->SaveTeam();
             playerChampionship->ReturnHome();
             playerChampionship->AttackChampionshipBattle();
             until([] { return GameLogic::Instance()->GetState() == StateChampionship; });
             waitFor(12);
         }},
        {"Best3RacingFrame", lineUpThree},
        {"Best3BattleReportFrame",
         [] {
             Best3BattleReportFrame::Instance()->Show(120, 604, {{}, {1, 0, 1}, 0, 14, 20});
         }},
        {"HeroSkinChangeFrame",
         [] {
             constexpr int32_t feastDayBaker = 2111;
             HeroSkinChangeFrame::Instance()->Show(feastDayBaker, nullptr);
         }},
        {"ItemInfoAlertFrame",
         [] {
             ItemInfoAlertFrame::Instance()->RespUseItemInfo({{}, {16, 1}, 0});
         }},
        {"AutoOpenGiftPopFrame",
         [] {
             constexpr uint16_t surpriseParcel = 280;
             MSG_RESP_GETITEMGIFT gift{2506};
             gift.gift = surpriseParcel, gift.left = 3;
             gift.itemCount = 3;
             gift.items[0] = {16, 3}, gift.items[1] = {18, 1}, gift.items[2] = {71, 2};
             AutoOpenGiftPopFrame::Instance()->GoShowItem(gift);
         }},
        {"DraughtFrame", [] { DraughtFrame::Instance()->GoShow(11101); }},
        {"BingoFrame", [] { playAtFair(5, "Bingo"); }},
        {"TruntableFrame", [] { playAtFair(11, "Truntable"); }},
        {"SmashEggFrame", [] { playAtFair(31, "SmashEgg"); }},
        {"SmashEggRewardFrame",
         [] { playAtFair(31, "SmashEgg"), guide::press("SmashEggFrame", "CanvasReward")(); }},
        {"TreasureFrame", [] { playAtFair(51, "Treasure"); }},
        {"LuckMallFrame", [] { playAtFair(61, "LuckMall"); }},
        {"TerritoryFrame", lookAtForts},
        {"TeamDungeonFrame", [] { gatherTeam(), TeamDungeonFrame::Instance()->Show(); }},
        {"TeamDungeonBattleReportFrame",
         [] {
             MSG_RESP_ROOM_RESULT won{2630};
             won.won = 1;
             won.stage = 1001;
             TeamDungeonBattleReportFrame::Instance()->Show(won, ReportDungeon);
         }},
        {"TipInfoPopFrame",
         [] {
             TipInfoPopFrame::Instance()->Show(TipTitleAndText, GetTextInfo(TextFair),
                                               GetTextInfo(TextFairOpens), GameFrame::Instance());
         }},
        {"TerritoryResultFrame",
         [] {
             MSG_RESP_TERRITORY_RESULT war{.userId = GetMainPlayer()->GetUserId(), .count = 4, .guilds = {}};
             const std::string clubs[] = {GetTextInfo(TextSoupClub), "Ladle Lovers",
                                          GetTextInfo(TextUmbrellas), GetTextInfo(TextMoth)};
             for (int i = 0; i < war.count; ++i) {
                 war.guilds[i].guildId = i == 1 ? Guild::record().guildId : 90 + i;
                 war.guilds[i].forts = 9 - 2 * i;
                 setText(war.guilds[i].name, clubs[i]);
             }
             Messages::dispatch(Message(war));
             Screens::show("TerritoryResultFrame");
         }},
        {"AppPromotionFrame",
         [] {
             InfoFeeds::Instance()->promotion.picture = "ui/res/League/map.png";
             Screens::show("AppPromotionFrame");
         }},
        {"CampDungeonRewardPopFrame", [] { CampDungeonRewardPopFrame::Instance()->Show(4); }},
        {"OnlineAwardFrame", [] { OnlineAwardFrame::Instance()->Show(GetTextInfo(TextFairOpens)); }},
        {"RewardTaskFrame",
         [] {
             if (rewardTasks->state() != RewardTasks::Running) RequestBattletaskguide();
             until([] { return rewardTasks->state() == RewardTasks::Running; }, 300);
             Screens::show("RewardTaskFrame");
         }},
        {"RewardAlertFrame",
         [] { RewardAlertFrame::Instance()->ShowCBReward({.head = {}, .honor = 300, .score = 20}); }},
        {"PlayerBackAlertFrame",
         [] {
             MSG_RESP_PUSHUSER_REWARD gift{.itemCount = 2};
             setText(gift.title, GetTextInfo(TextFair));
             setText(gift.text, GetTextInfo(TextFairOpens));
             gift.items[0] = {3, 16, RewardItem, 0}, gift.items[1] = {5'000, 0, RewardMoney, 0};
             Messages::dispatch(Message(gift));
             Screens::show("PlayerBackAlertFrame");
         }},
        {"ItemBatchBuyPopFrame", [] { ItemBatchBuyPopFrame::Instance()->BuyItem(Best3Shop, 51, 1); }},
        {"HeroSiteFrame", [] { HeroSiteFrame::Instance()->Show(building(15)); }},
        {"TipPopFrame",
         [] { TipPopFrame::Instance()->Show(GetTextInfo(TextFair), GetTextInfo(TextFairOpens)); }},
        {"WorldBossActivityLeaderFrame",
         [] { beatWorldBoss(), Screens::show("WorldBossActivityLeaderFrame"); }},
        {"WorldBossBattleReportFrame",
         [] {
             WorldBossBattleReportFrame::Instance()->ShowWorldBossBattleResult(
                 {{}, 2, 0, 1'234'567, LegionLeader, {}});
         }},
        {"WorldBossTrickFrame",
         [] {
             WorldBossTrickFrame::Instance()->RespMsgChallengeTrick({{}, 0, 3, 0});
         }},
        {"WorldBossHelpFrame", [] { WorldBossHelpFrame::Instance()->Show(nullptr, WBTrick); }},
        {"WorldBossRankFrame", [] { WorldBossRankFrame::Instance()->Show(nullptr, WBTrick); }},
        {"WorldBossRewardAlertFrame",
         [] { beatWorldBoss(), WorldBossRewardAlertFrame::Instance()->Show(nullptr, WBTrick); }},
    };
    return all;
}

const std::multimap<std::string, Page>& pages() {
    static constexpr uint16_t aPet = 40001;
    static const std::multimap<std::string, Page> all = {
        {"BattleReportFrame", {"lost", [] { showBattle(12, 0, -15); }}},
        {"NpcAlertFrame",
         {"done",
          [] {
              NpcAlertFrame::Instance()->Close();
              NpcAlertFrame::Instance()->Show(NpcAlertFrame::Receive,
                                              Player_Npc::Instance()->GetUsableGoblinWithEventForNode());
          }}},
        {"UNC_BattleReportFrame", {"lost", [] { UNC_BattleReportFrame::Instance()->Show({{}}); }}},
        {"AnnounceFrame", {"maintenance", [] { announce(AnnounceMaintenance, GetTextInfo(TextFair)); }}},
        {"AnnounceFrame", {"update", [] { announce(AnnounceUpdate, GetTextInfo(TextFairOpens)); }}},
        {"AnnounceFrame",
         {"news",
          [] { announce(AnnounceBulletin, GetTextInfo(TextFair) + "\n\n" + GetTextInfo(TextFairOpens)); }}},
        {"PetFrame",
         {"pet",
          [] {
              // With all cards that its next level takes.
              struct MSG_RESP_UPDATE_PETINFO {
                  MsgHead head{sizeof(MSG_RESP_UPDATE_PETINFO), 3406};
                  MSG_RESP_PETINFO_TEMP pet{.id = aPet, .cards = 1, .level = 1, .hero = 1};
              };
              Messages::dispatch(Message(MSG_RESP_UPDATE_PETINFO{}));
              PetFrame::Instance()->ShowPetUpdate(aPet, PetTabInfo);
          }}},
        {"PetFrame", {"hero", [] { PetFrame::Instance()->ChangeTab(PetTabPossession); }}},
        {"PetFrame", {"lessons", [] { PetFrame::Instance()->ChangeTab(PetTabLessons); }}},
        {"PetFrame", {"together", [] { PetFrame::Instance()->ChangeTab(PetTabHabits); }}},
        {"PetFrame",
         {"next level",
          [] {
              PetFrame::Instance()->ChangeTab(PetTabInfo);
              guide::press("PetFrame", "InfoCanvs.LeftCanvs.UpgradeBtn")();
          }}},
        {"PetHatcheryFrame",
         {"egg", [] { guide::press("PetHatcheryFrame", "HeroMainCanvs.BottomCanvs.Type_1")(); }}},
        {"PetHatcheryFrame",
         {"nests",
          [] {
              MSG_RESP_PET_EGG_HATCH_INFO nests{{}, 0, 0, {1, 2, 3}, 0, 1, 0, 3700};
              Messages::dispatch(Message(nests));
          }}},
        {"Pet_GashaponFrame",
         {"help", [] { guide::press("Pet_GashaponFrame", "CanvasHouse.HelpCanvas.Canvas")(); }}},
        {"SoulArmsHallFrame",
         {"story",
          [] {
              guide::press(guide::row("SoulArmsHallFrame", "CanvasMain.SoulArmsListBox",
                                      "ItemCanvas.CanvasInfo0.InfoImg"))();
          }}},
        {"SoulArmsDevourFrame",
         {"books",
          [] { guide::press("SoulArmsDevourFrame", "CanvasMain.InfoCanvs.BottomCanvs.CanvasBtnDevour")(); }}},
        {"SoulArmsPromotionFrame",
         {"material", [] { guide::press("SoulArmsPromotionFrame", "CanvasMain.BottomCanvs.HeroCanvs")(); }}},
        {"SoulArmsSkillFrame",
         {"options",
          [] { guide::press("SoulArmsSkillFrame", "CanvasMain.SkillInfoCanvs.RefreshOptionCanvs")(); }}},
        {"SoulArmsInfoFrame",
         {"skills",
          [] {
              guide::press("SoulArmsInfoFrame", "CanvasTab_1")();
              guide::press("SoulArmsInfoFrame", "SoulArmsInfoCanvs.RigthCanvs.SkillHelpImg")();
          }}},
        {"ComposeHeroPosyFrame",
         {"several",
          [] {
              ComposeHeroPosyFrame::Instance()->ChangeTab(ComposeTabLines);
              guide::press(guide::row("ComposeHeroPosyFrame", "MainCanvs.PosyListCanvs.ListBoxPosy",
                                      "ItemCanvas_1"))();
              guide::press("ComposeHeroPosyFrame", "MainCanvs.CanvsTop.ComposeCanvs")();
          }}},
        {"RunesFrame", {"levels", [] { guide::press("RunesFrame", "CanvasMain.CanvasTab")(); }}},
        {"HeroFrame", {"verses", [] { HeroFrame::Instance()->ShowHeroPosy(); }}},
        {"HeroFrame",
         {"line",
          [] { guide::press("HeroFrame", "HeroInfoCanvs.HeroPosyCanvs.CanvsPosyItems.ItemCanvs_1")(); }}},
        {"HeroFrame",
         {"rune",
          [] { guide::press("HeroFrame", "HeroInfoCanvs.HeroPosyCanvs.CanvsTop.TabCanvs.Tab_2")(); }}},
        {"TeamDungeonFrame",
         {"room",
          [] {
              playerTeamDungeon->enter(1001, true);
              until([] { return playerTeamDungeon->room() != 0; });
              for (int64_t user = 2001; user < 2008; ++user) TeamDungeonFrame::Instance()->Invite(user);
              until([] { return playerTeamDungeon->members().size() > 1; });
          }}},
        {"TeamDungeonFrame",
         {"line-up",
          [] {
              RequesetRoomPlayerLineup(playerTeamDungeon->seats()[1]);
              until([] { return playerTeamDungeon->look().userId != 0; });
          }}},
        {"TeamDungeonFrame",
         {"battle", [] { fightTogether(RequestTeamDungeonRoomReady, StateTeamDungeon); }}},
        {"TeamDungeonFrame", {"report", seeReport}},
        {"TeamDefendFrame",
         {"plan",
          [] {
              TeamDefendFrame::Instance()->ChangeTab(DefendEditor);
              GuardTown* town = GuardTown::Instance();
              until([=] { return playerTeamDefend->kind(9) && !town->GetHeroList().empty(); });
              for (auto [kind, x, y] : {std::array{9, 1, 1}, {10, 13, 1}, {18, 1, 13}, {15, 7, 7}})
                  town->lay(uint16_t(kind), false, x, y);
              Building* porch = town->GetBuildingList().rbegin()->second;
              town->station(*porch, town->GetHeroList().begin()->second);
              TeamDefendFrame::Instance()->editor().refreshKinds();
          }}},
        {"TeamDefendFrame",
         {"house",
          [] { TeamDefendFrame::Instance()->SetSelBuilding(GuardTown::Instance()->GetBuilding(1)); }}},
        {"TeamDefendFrame",
         {"room",
          [] {
              GuardTown::Instance()->SaveMap();
              TeamDefendFrame::Instance()->ChangeTab(DefendLobby);
              playerTeamDefend->enter(2001, true);
              until([] { return playerTeamDefend->room() != 0; });
              for (int64_t user = 2001; user < 2008; ++user) TeamDefendFrame::Instance()->Invite(user);
              until([] { return playerTeamDefend->members().size() > 1; });
          }}},
        {"TeamDefendFrame",
         {"battle", [] { fightTogether(RequestTeamDefendRoomReady, StateTeamDefendBattle); }}},
        {"TeamDefendFrame", {"report", seeReport}},
        {"MultiBattleFrame",
         {"room",
          [] {
              HeroIds& heroes = UserLocalData::Instance()->heroes(LocalCoop);
              heroes.clear();
              for (auto [id, hero] : GetMainPlayer()->GetHeroList())
                  if (heroes.size() < MultiBattleFrame::Heroes && !hero->GetHeroInfo()->UnFight)
                      heroes.push_back(int32_t(id));
              MultiPve_RequestCreateRoom(MultiBattleFrame::team());
              until([] { return InviteMultiPveFrame::Instance()->IsShow(); });
              MultiPve_RequestInviteFriend(MultiBattleFrame::Instance()->room(), 2005, 0, false);
              until([] { return InviteMultiPveFrame::Instance()->mayStart(); });
          }}},
        {"MultiBattleFrame",
         {"battle",
          [] {
              MultiPve_RequestRoomBattleReady(true);
              until([] { return CoopBattle::Instance()->releasedFrame() > 0; });
              for (int i = 0; i < 5; ++i) {
                  battle::Point at = SceneBattleProcessor::Instance()->region.stage.GetMapPositionByCell(
                      15 + 8 * i, 5, true);
                  MultiPveBattleFrame::Instance()->Deploy(at);
                  waitFor(2);
              }
          }}},
        {"MultiBattleFrame",
         {"report",
          [] {
              MSG_RESP_MPVE_REWARD_LIST prizes{{}, {}, 6};
              for (uint8_t i = 0; i < 6; ++i)
                  prizes.rewards[i] = {uint16_t(i + 1), uint16_t(101 + i), RewardItem, i == 0};
              MSG_RESP_MPVE_BATTLE_END end{{}, {}, 0, CoopBattle::Rounds};
              Messages::dispatch(Message(prizes));
              Messages::dispatch(Message(end));
              until([] { return MultiPveReportFrame::Instance()->IsShow(); });
              frames(60);
          }}},
    };
    return all;
}
