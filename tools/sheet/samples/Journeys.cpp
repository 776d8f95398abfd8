// The Sand Table and the uncharted map, on which a hero walks from field to field.
#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/Uncharted/Player_Uncharted.h"
#include "Classes/Logic/Uncharted/UnchartedPlayer.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Interlude/InterludeCloudFrame.h"
#include "Classes/UI/SandTable/STAlertFrame.h"
#include "Classes/UI/SandTable/STMainFrame.h"
#include "Classes/UI/SandTable/ST_BossFrame.h"
#include "Classes/UI/SandTable/ST_EventShopFrame.h"
#include "Classes/UI/SandTable/ST_StreasureChestFrame.h"
#include "Classes/UI/SandTable/SandTableMonsterBattleReportFrame.h"
#include "Classes/UI/Uncharted/UNC_AlertFrame.h"
#include "Classes/UI/Uncharted/UNC_BattleReportFrame.h"
#include "Classes/UI/Uncharted/UNC_MainFrame.h"
#include "tools/sheet/Play.h"
#include "tools/sheet/samples/All.h"

namespace {

// Opens the Sand Table, and returns the first active field of this kind.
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

// Adds a chest, a goblin's shop and a boss to the Sand Table.
void bringGuests() {
    MSG_RESP_SANDTABLEADVANCEDEVENT m{};
    m.cell = -1;
    m.hasChest = 1;
    m.chests[0] = {.cell = int16_t(field(SandTableField::Monster)),
                   .status = ChestInfo::Offered,
                   .prices = {20, 60, 150},
                   .seconds = 3700,
                   .boxes = {{.opened = 1, .item = Hourglass5, .count = 4}}};
    m.boss = {.seconds = 5000, .id = 2, .maxHP = 120'000, .hp = 84'000, .attackSeconds = 700, .attacks = 3};
    m.shopSeconds = 4000;
    m.goodsCount = 6;
    for (uint16_t i = 0; i < 6; ++i)
        m.goods[i] = {.id = i,
                      .item = uint16_t(i % 2 ? 71 + i / 2 : 16 + i / 2),
                      .count = 2,
                      .priceType = SandTableGoods::Currency(i + 1),
                      .unitPrice = 700,
                      .sold = i == 3};
    Messages::dispatch(Message(m));
}

// Opens the uncharted map, and returns the first field of this kind.
int onMoor(UnchartedField::Kind kind) {
    UnchartedPlayer* player = UnchartedPlayer::Instance();
    if (GameLogic::Instance()->GetState() != StateUnchartedMap) Player_Uncharted::Instance()->GoToUncharted();
    until([player] { return player->IsOperateable() && !InterludeCloudFrame::Instance()->IsShow(); });
    for (int cell = 0; cell < PuzzleMapRegion::Cells; ++cell)
        if (const UnchartedField* field = player->GetField(cell); field && field->kind() == kind) return cell;
    return 0;
}

MSG_RESP_SAND_TABLE_BATTLE_RESULT wonAtTable() {
    using Won = SandTableRewardResource;
    return {.monster = 3,
            .won = 1,
            .item = 72,
            .count = 1,
            .resourceCount = 3,
            .resources = {{Won::RedInk, 0, 250}, {Won::Coins, 0, 4000}, {Won::Experience, 0, 45}},
            .kind = MSG_RESP_SAND_TABLE_BATTLE_RESULT::Boss};
}

}  // namespace

Samples journeysSamples() {
    return {
        {"STAlertFrame", [] { STAlertFrame::Instance()->ShowUpgradeInfo(field(SandTableField::Resource)); }},
        {"STL_EventInfoFrame",
         [] { Screens::show("STL_EventInfoFrame", {.id = field(SandTableField::Event)}); }},
        {"STL_SrResBuildFrame",
         [] { Screens::show("STL_SrResBuildFrame", {.id = field(SandTableField::Shared)}); }},
        {"STMainFrame",
         [] {
             const int find = field(SandTableField::Event);
             STMainFrame::Instance()->Show();
             GetPuzzlePlayer()->PickUpMapCell(find);
         }},
        {"ST_BossFrame", [] { bringGuests(), ST_BossFrame::Instance()->Show(); }},
        {"ST_EventShopFrame", [] { bringGuests(), ST_EventShopFrame::Instance()->Show(); }},
        {"ST_StreasureChestFrame", [] { bringGuests(), ST_StreasureChestFrame::Instance()->Show(); }},
        {"SandTableMonsterFrame",
         [] { Screens::show("SandTableMonsterFrame", {.id = field(SandTableField::Monster)}); }},
        {"SandTableMonsterBattleReportFrame",
         [] { SandTableMonsterBattleReportFrame::Instance()->Show(wonAtTable()); }},
        {"UNC_AlertFrame",
         [] { onMoor(UnchartedField::Exit), UNC_AlertFrame::Instance()->Show(UNC_AlertFrame::FloorReset); }},
        {"UNC_BattleReportFrame",
         [] {
             onMoor(UnchartedField::Boss);
             UNC_BattleReportFrame::Instance()->Show({.sp = 1,
                                                      .score = 300,
                                                      .item = 201,
                                                      .count = 2,
                                                      .won = 1,
                                                      .kind = MSG_RESP_UNCHARTED_BATTLE_RESULT::Boss});
         }},
        {"UNC_BossFrame", [] { Screens::show("UNC_BossFrame", {.id = onMoor(UnchartedField::Boss)}); }},
        {"UNC_MainFrame",
         [] {
             const int cell = onMoor(UnchartedField::Monster);
             UNC_MainFrame::Instance()->Show();
             UnchartedPlayer::Instance()->PickUpMapCell(cell);
         }},
        {"UNC_MonsterFrame",
         [] { Screens::show("UNC_MonsterFrame", {.id = onMoor(UnchartedField::Monster)}); }},
    };
}

Pages journeysPages() {
    return {
        {"SandTableMonsterBattleReportFrame",
         {"lost", [] { SandTableMonsterBattleReportFrame::Instance()->Show({{}}); }}},
        {"UNC_BattleReportFrame", {"lost", [] { UNC_BattleReportFrame::Instance()->Show({{}}); }}},
    };
}
