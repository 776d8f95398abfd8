/*
 * Works out how many cells wide a building's range is and shows it as scaled pictures of ellipses.
 * `GetEllipseBase` takes the width from the skin's skill, if there is one, or else from the
 * level's range plus that of the bound heroes, and hands it to `SetBuildingInfo`, which replaces
 * the pictures shown before.
 */
#include "Classes/Logic/scene/map/EllipseBase.h"

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/Skills.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/PlayerBase.h"
#include "engine/render/Sprite.h"

EllipseBase* EllipseBase::GetEllipseBase(const Building& building, PlayerBase& owner) {
    const T_BuildInfo* kind = building.GetBuildInfo();
    const T_BuildLvlInfo* level =
        buildingTables().GetBuildLvlInfo(building.GetBaseID(), std::max<uint8_t>(building.GetLvl(), 1));
    if (!kind || !level) return nullptr;
    int outer = 0, inner = 0;
    if (const T_SkillInfo* skill = owner.buildingSkins.GetBuildSkinSkillInfo(building.GetBaseID())) {
        outer = skill->Cast_Range;  // for skins, this is the width of the whole ellipse
        if (outer == 0) return nullptr;
    } else {
        int range = level->Defense_Range;
        for (const BuildingBindHeroExpLevel& hero : owner.GetBuildingBindHeroLevelInfo(building.GetID()))
            if (hero.row) range += hero.row->Defense_Range;
        // Checked only after the heroes are added, so a building without a range of its own can
        // still get an ellipse from theirs.
        if (range <= 0) return nullptr;
        const int house = kind->Lattice1;  // ranges begin at the edge of the building
        // A house 3 cells wide with range 10 gives 3 + 2 * 10 = 23 cells, so the white picture is
        // scaled by 23 / 12, about 1.9.
        outer = house + 2 * range;
        if (level->Defense_Range2) inner = house + 2 * level->Defense_Range2;
    }
    auto* ellipse = engine::autoreleased(new EllipseBase);
    ellipse->SetBuildingInfo(outer, inner);
    return ellipse;
}

void EllipseBase::SetBuildingInfo(int outer, int inner) {
    // How many cells wide the ellipses in the pictures are.
    constexpr float widthOfWhite = 12, widthOfRed = 8;
    const auto add = [this](const char* picture, float scale) {
        if (scale <= 0) return;
        engine::Sprite* ring = engine::Sprite::create(picture);
        ring->setScale(scale);
        addChild(ring);
    };
    removeChildren();
    add("map/WhiteEllipse.png.pvr.ccz", float(outer) / widthOfWhite);
    add("map/RedEllipse.png.pvr.ccz", float(inner) / widthOfRed);
}
