/*
 * Describes a guide as a list of steps and registers it with `add`. The steps lead from the city,
 * by way of the Folk Moot, into a battle at the entrance, with heroes read from an XML file and
 * lent to the player, and end when a hero is sent to a fixed cell. The order matters: the heroes
 * are lent before the battle is started, and the camera and the hand need the battle's map and
 * scene.
 */
#include "Classes/UI/Camp/CampGuide.h"

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/Camp/CampTeams.h"
#include "Classes/Logic/Camp/Player_Camp.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/Player/LentHeroes.h"
#include "Classes/Logic/scene/BattleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/UI/Camp/CampBattleFrame.h"
#include "Classes/UI/Guide/GuideSteps.h"

using namespace guide;

namespace {

enum : uint32_t { TextStepsBelow = 117575, TextChooseAndPlace = 117576 };

using namespace Houses;
constexpr int LandingColumn = 49, LandingRow = 75;  // the cell where the first hero lands

// Lends heroes to the player, and starts the battle with them.
void setOutWithGuests() {
    std::vector<Hero*> guests;
    const auto document = Tinyxml_loader::LoadTiXmlCodument("ui/NewGuide2.xml");
    for (const Row& row : Row(document).child()) {
        // The ids count the heroes made so far, so they run from 1 without gaps: if the second row
        // yields no hero, the hero of the third row gets id 2.
        const HeroSpec guest{.kind = row.u16("HeroId"),
                             .id = int32_t(guests.size() + 1),
                             .level = row.u32("HeroLv"),
                             .skillLevel = row.i32("HeroSkillLv"),
                             .talent = row.u16("TatentId"),
                             .posys = {row.u16("Posy")},
                             .fateLevel = row.u8("FateLv"),
                             .protectorLevel = 1,
                             .soulArmsSkill = row.u16("SoulArmsSkillID")};
        if (Hero* hero = guest.makeForBattle()) guests.push_back(hero);
    }
    LentHeroes::lend(guests);
    CampTeams::setOut(Player_Camp::Entrance);
}

void showBattlefield() {
    constexpr int x = 2'500, y = 1'600;  // the point of the map in the middle of the screen
    constexpr float atOnce = 0;
    SceneManager::GetInstance()->GetCurMap()->CameraMoveTo(x, y, atOnce);
}

// Shows a hand on the landing cell, until the player tries to send a unit.
void pointAtLanding() {
    constexpr int hand = 20103;
    constexpr float scale = 2;
    // Without a battle scene there is nothing to point at, and the step does nothing.
    if (auto* scene = SceneManager::GetInstance()->FindScene<BattleScene>(SceneKind::Battle))
        scene->AddPointAction(hand, LandingColumn, LandingRow, scale);
}

// Sends the chosen hero to the landing cell, wherever the player has tapped. The guide then ends.
GuideTurn land() {
    // Turns the cell under the hand into a position on the map, since `Deploy` takes a point and
    // not a cell.
    const engine::Point place = SceneManager::GetInstance()->GetCurMap()->grid().GetMapPositionByCell(
        MainArea, LandingColumn, LandingRow, CellPoint::Centre);
    battle::Point at{place.x, place.y};
    CampBattleFrame::Instance()->Deploy(at);
    return GuideTurn::end();
}

}  // namespace

void addCampGuide() {
    // The step with `when` waits until the game is in the state of the camp dungeon. Before that,
    // the current map may still be that of the city, and `showBattlefield` would move the camera
    // there instead of over the battlefield.
    add({.guide = Guide::CampDungeon,
         .steps = {{.text = TextStepsBelow, .npc = GuideNpcSame},
                   {.target = building(FolkMoot)},
                   {.act = choose(FolkMoot), .target = control("GameFrame", "ButtomCanvas.CampDungeonBtn")},
                   {.act = setOutWithGuests},
                   {.when = [] { return GameLogic::Instance()->GetState() == StateCampDungeon; },
                    .act = showBattlefield,
                    .text = TextChooseAndPlace,
                    .panel = GuidePanel::Right,
                    .npc = GuideNpcSame},
                   {.act = pointAtLanding},
                   {.act = land}},
         .begins = [] {
             // `camp()` is tested for null before its level is read. Until the building has
             // reached level 1 and the city is quiet, the guide is put off, not dropped.
             const Building* moot = Player_Camp::camp();
             return isQuietCity() && moot && moot->GetLvl() > 0 ? GuideBegin::Now : GuideBegin::Later;
         }});
}
