#include "Classes/Logic/scene/act/HealthBar.h"

#include <utility>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/act/LateLayer.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/ProgressManager.h"
#include "engine/base/FormatText.h"
#include "engine/render/Texture.h"

using namespace engine;

namespace {

// Effects that fade a unit leave what is below the node with this tag as it is.
static_assert(HealthBar::GroupTag == int(Tip::Health));

const std::string Res = "ui/res/", Bars = "ui/res/pro3/";

// Builds the group of bars. Lengths are in pixels of the pictures; `unit` converts them to the map's scale.
struct Group {
    Node* node = autoreleased(new LateNode);
    const float unit = NodeManager::GetInstance()->inverseScale();

    // Adds a control; `at` is the middle of its lower edge.
    template <class T>
    T* put(T* control, Point at, int z = 0, int tag = -1) {
        control->setPlacedByCorner(false);
        control->setAnchor({0.5f, 0});
        control->setScale(1);
        control->setVisible(true);
        control->setPosition(at * unit);
        node->addChild(control, z, tag);
        return control;
    }
    D_Image* picture(const std::string& file, Size size, Point at, int z = 0) {
        auto* image = makeControl<D_Image>(size.width * unit, size.height * unit);
        image->SetImage(file);
        return put(image, at, z);
    }
    // Adds a text with a hero's level.
    D_Label* level(const std::string& text, Size size, float fontSize, Color3 color, Point at, int z) {
        auto* label = makeControl<D_Label>(size.width * unit, size.height * unit);
        label->SetFontSize(fontSize);
        label->SetBmpFont("font_1.fnt");
        label->SetColor(color);
        label->SetText(text);
        return put(label, at, z, HealthBar::LevelTag);
    }
    D_ProgressEx* bar(Size size, const std::string& back, const std::string& fill, Point at, int tag) {
        D_ProgressEx* bar = ProgressManager::Instance()->CreateEx(size.width * unit, size.height * unit);
        bar->SetProBackground(ImgFile, Bars + back);
        bar->SetContentImage(ImgFile, Bars + fill);
        return put(bar, at, 0, tag);
    }
};

// Shows a hero's fate as three stars, if he has one.
void addStars(Group& group, const Hero& hero) {
    constexpr int levelsOfStar = 20, stars = 3;
    const int fate = hero.GetFateLvl();
    if (!fate) return;
    if (hero.IsEquipSoulArms())
        group.picture(Bars + "fate1_bkg.png", {610, 225}, {10, -20}, 1);
    else
        group.picture(Bars + "fate0_bkg.png", {630, 175}, {4, -5}, 1);
    for (int i = 0; i < stars; ++i) {
        const Point at{100.f * float(i) - 20, 148};
        group.picture(Bars + "fatestar.png", {100, 100}, at, 1);
        if (fate >= levelsOfStar * (i + 1)) group.picture(Bars + "fatestar_s.png", {100, 100}, at, 1);
    }
}

// Shows a hero's level on a badge, and his peak level below it.
void addLevel(Group& group, const Hero& hero) {
    Point at{0, g_FontFixed ? 7.5f : -5.f};  // position of the number
    if (hero.pet) {
        group.picture(Res + "pet_lvl_bkg.png", {180, 144}, {10, 5});
        at.x = 15;
    } else if (hero.IsEquipSoulArms()) {
        group.picture(Bars + "sa_lvl_bkg.png", {180, 200}, {-200, -5});
        at.x = -200;
    } else {
        group.picture(Res + "hero_lvl_bkg.png.pvr.ccz", {180, 150}, {-200, 5});
        at.x = -185;
    }
    const float digits = hero.GetLvl() > 99 ? 0.72f : 1;  // makes three digits fit into the badge
    const float font = digits * (g_FontFixed ? 100 * group.unit + g_FontFixed : 80 * group.unit);
    constexpr Color3 ofLevel{232, 225, 176}, ofPeak{176, 232, 112};
    group.level(formatText("%d", int(hero.GetLvl())), {180, 150}, font, ofLevel, at, 2);
    const TopLevelInfo* peak =
        hero.GetTopLevel() ? heroBonusTables().GetTopLevelInfoByLvl(hero.GetTopLevel()) : nullptr;
    if (!peak) return;
    constexpr Point below{0, -90};
    group.level(formatText("(%d)", int(peak->Lv)), {220, 150}, font * 0.95f, ofPeak, at + below, 3);
}

// Returns the pictures of a health bar: its background, and the beginning of the filling's name.
std::pair<const char*, std::string> picturesOf(int type, bool hasArms) {
    if (type == ObjectSoldier) return {"pro_soldier_bkg.png", "pro_soldier"};
    if (type == ObjectHero) return {hasArms ? "sa_pro_bkg.png" : "pro_hero_bkg.png", "pro_hero"};
    return {"pro_hero_bkg.png", "pro_building"};
}

// Shows the sign of a guardian's race beside his bars, if the hero is a guardian.
void addGuardianIcon(Group& group, const Hero& hero) {
    if (!hero.GetProtectorLv() || !hero.GetHeroInfo()) return;
    auto* icon = makeControl<D_Image>(195.f, 198.f);
    icon->SetImage(formatText("ui/res/Protector/icon_%d.png", int(hero.GetHeroInfo()->Race)));
    group.put(icon, {})->setPosition(120, 0);  // this position is already in the map's scale
}

}  // namespace

HealthBar::HealthBar() = default;
HealthBar::HealthBar(HealthBar&& other) noexcept = default;
HealthBar& HealthBar::operator=(HealthBar&& other) noexcept {
    std::swap(m_health, other.m_health);
    std::swap(m_rage, other.m_rage);
    return *this;
}
HealthBar::~HealthBar() {
    ProgressManager::Instance()->DestoryEx(m_health);
    ProgressManager::Instance()->DestoryEx(m_rage);
}

void HealthBar::preload() {
    TextureCache::preload(Res + "hero_lvl_bkg.png.pvr.ccz");
    for (const char* file : {"hero_bkg", "hero", "hero_enemy", "hero_power_bkg", "hero_power", "soldier_bkg",
                             "soldier", "soldier_enemy", "building_enemy"})
        TextureCache::preload(formatText("%spro_%s.png", Bars.c_str(), file));
}

void HealthBar::build(INode* unit, const Look& look) {
    const auto* object = static_cast<const GameObject*>(unit->GetData());
    const int type = object ? object->GetType() : ObjectBuilding;
    const Hero* hero = type == ObjectHero ? static_cast<const Hero*>(object) : nullptr;
    Group group;
    if (hero) addLevel(group, *hero);
    const bool isPet = hero && hero->pet;
    if (!isPet) {  // pets only show their level
        Point at;  // position of the lowest bar
        if (hero) {
            addStars(group, *hero);
            at = {95, 25};
        }
        const float width = type == ObjectSoldier ? 295 : 415;
        const bool hasArms = hero && hero->IsEquipSoulArms();
        if (look.rage >= 0) {
            constexpr float height = 50;
            m_rage = group.bar({width, height}, hasArms ? "sa_pro_bkg.png" : "pro_hero_power_bkg.png",
                               "pro_hero_power.png", at, RageTag);
            m_rage->SetMaximum(MostRage);
            setRage(look.rage);
            at.y += height;
        }
        const auto [back, fill] = picturesOf(type, hasArms);
        m_health = group.bar({width, 60}, back, fill + (look.own ? ".png" : "_enemy.png"), at, HealthTag);
        m_health->SetMaximum(look.maximum);
        m_health->SetContentValue(look.maximum);
        m_health->setVisible(hero);
        if (hero) addGuardianIcon(group, *hero);
    }
    group.node->setTag(GroupTag);
    unit->AddTip(group.node);
}

void HealthBar::setMaximum(int maximum) {
    if (m_health) m_health->SetMaximum(maximum);
}
int HealthBar::value() const { return m_health ? m_health->GetCurrentValue() : 0; }
void HealthBar::setValue(int value) {
    if (m_health) m_health->SetContentValue(value);
}
void HealthBar::setRage(int rage) {
    if (m_rage) m_rage->SetContentValue(rage);
}
void HealthBar::show(bool visible) {
    if (m_health) m_health->setVisible(visible);
}
