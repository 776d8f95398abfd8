// Checks that the shipped tables fit together: texts, items and pictures that they name exist, for instance.
#include <cstring>
#include <filesystem>
#include <functional>
#include <map>
#include <set>
#include <sstream>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/Lists.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShopConfig.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "engine/files/Files.h"
#include "tests/Data/OwnTables.h"
#include "tests/project/Sources.h"
#include "tests/support/Assets.h"

namespace fs = std::filesystem;

namespace {

struct SampleWorld : OwnTables {
    SampleWorld() {
        engine::hostFolders(shippedAssets(), engine::writablePath());
        Tinyxml_loader::Forget();
        numberIsMisread = [this](const std::string& attribute, const std::string& value) {
            // Some values are misread on purpose: `NextID` gets a sign, which its users remove, only the first
            // numbers of `MonsterId` and `FLOne` count, and -1 means "none" in variables without a sign.
            static const std::set<std::string> onPurpose{"NextID", "MonsterId", "FLOne"};
            if (!onPurpose.contains(attribute) && value != "-1") misread.insert({attribute, value});
        };
        db->Init();
        loadAll();
    }
    ~SampleWorld() override { numberIsMisread = nullptr; }

    std::set<std::pair<std::string, std::string>> misread;  // what `numberIsMisread` was called with

    // Calls `check` for each attribute in the tables. `file`: its file's name.
    using Check =
        std::function<void(const std::string& file, const Row& row, const DataFile::Attribute& attribute)>;
    void eachAttribute(const Check& check) {
        for (const auto& entry : fs::directory_iterator(shippedAssets() + "/qz_data")) {
            const std::string name = entry.path().filename();
            if (!name.ends_with(".xml") || name.starts_with("text_")) continue;
            auto document = Tinyxml_loader::LoadTiXmlCodument("qz_data/" + name);
            ASSERT_TRUE(document && !document->Error()) << name;
            walk(name, Row(document), check);
        }
    }

private:
    static void walk(const std::string& file, const Row& row, const Check& check) {
        for (const DataFile::Attribute& attribute : row.attributes()) check(file, row, attribute);
        for (Row child : row) walk(file, child, check);
    }
};

TEST_F(SampleWorld, every_table_loads_and_no_number_is_misread) {
    TableRegistry* const registries[] = {db, StaticDB_Consortia::Instance(), StaticDB_ST::Instance(),
                                         StaticDB_Uncharted::Instance(), &ownTables()};
    for (TableRegistry* tables : registries)
        for (int id = 0; id <= tables->lastTable(); ++id) EXPECT_TRUE(tables->load(id)) << tables->fileOf(id);
    for (const auto& [name, value] : misread) {
        std::set<std::string> places;
        eachAttribute([&](const std::string& file, const Row&, const DataFile::Attribute& attribute) {
            const std::string_view text = attribute.value;
            // An item of a list was reported without the name of its attribute.
            const bool isHere =
                name.empty() ? text.find(value) != text.npos : name == attribute.name && value == text;
            if (isHere) places.insert(file + " " + attribute.name);
        });
        ADD_FAILURE() << "misread: " << name << " \"" << value << "\" in " << testing::PrintToString(places);
    }
}

// Returns for each table the words in quotes of the code that reads it, among them the names of its attributes.
// Words end before their first digit, since code may put numbers into names. The files of included headers count,
// too, since tables share functions.
std::map<std::string, std::set<std::string>> namesInCode() {
    std::map<std::string, std::set<std::string>> names;
    for (const std::string& file : filesIn("Classes", ".cpp")) {
        std::string code = contentOf(file);
        if (code.find("\"qz_data/") == code.npos) continue;
        const std::set<std::string> tables = found(code, R"re("qz_data/(\w+\.xml)")re");
        for (const std::string& header : found(code, R"re(#include "(Classes/\S+)\.h")re"))
            code += contentOf(header + ".cpp");
        for (const std::string& table : tables) names[table].merge(found(code, R"re("([A-Za-z_]+))re"));
    }
    return names;
}

// The game would read a misspelt attribute as 0.
TEST_F(SampleWorld, code_reads_each_attribute) {
    const auto names = namesInCode();
    std::set<std::string> unread;
    eachAttribute([&](const std::string& file, const Row&, const DataFile::Attribute& attribute) {
        const std::string name = attribute.name;
        const auto known = names.find(file);  // none for a table that only servers read
        if (known != names.end() && !known->second.contains(name.substr(0, name.find_first_of("0123456789"))))
            unread.insert(file + ": no code reads " + name);
    });
    for (const std::string& line : unread) ADD_FAILURE() << line;
}

// The attributes that hold ids of texts, alone or in lists. Others aren't checked: add new ones here.
const std::set<std::string_view> texts = {
    "NameId",     "NameID",    "TextId",       "TextID",        "TextId2",     "NameText",    "Text1",
    "Text2",      "TipText",   "TypeText",     "TypeLvText",    "NameId2",     "CommentID",   "CommentID1",
    "CommentID3", "Comment1",  "Comment2",     "TitleID1",      "TitleID2",    "RankId",      "GiftName",
    "openDesc",   "Storytext", "SkinNameText", "EquipmentTips", "LegendID",    "FromID",      "StoryId",
    "TxtID",      "Desc",      "SegmentText",  "TalentText1",   "CaHeroText",  "TalentText2", "Hero_Text",
    "TalentTips", "RunesTips", "BossText",     "BossText1",     "RepressText", "ShortcutID",  "BOSS_text",
    "Text1Id",    "Text2Id",   "Tip",          "Text"};

// The attributes that hold ids of items, heroes and buildings: a single one, or groups of numbers that begin
// with one. Others aren't checked: add new ones here.
const std::set<std::string_view> items = {"ItemNeed",   "BaseItem",    "BossItem",       "GiveItem",
                                          "RewardItem", "PropId",      "PropsId",        "ComItem",
                                          "TryItem",    "ItemID",      "ItemID2",        "ItemId",
                                          "Item",       "ExpBackItem", "Condition_Item", "SelfRewardItemId"};
const std::set<std::string_view> heroes = {"HeroId",   "HeroID",  "HeroMark",       "HeroNeed",    "Heroneed",
                                           "OpenNeed", "BOSS",    "BossHeroBaseId", "Give_HeroID", "SoulId",
                                           "PetId",    "Change0", "Change1"};
const std::set<std::string_view> buildings = {"BuildID", "BuildingId", "DependBaseId", "Number_Of_Buildings"};

TEST_F(SampleWorld, ids_that_the_tables_name_exist) {
    std::set<std::string> missing;
    eachAttribute([&](const std::string& file, const Row& row, const DataFile::Attribute& attribute) {
        const char* value = attribute.value;
        const auto note = [&](int32_t id) {
            missing.insert(file + ": " + attribute.name + " " + std::to_string(id));
        };
        // In CampDungen.xml, `NameId` is the number of a step, not the id of a text.
        if (texts.contains(attribute.name) && file != "CampDungen.xml") {
            const char between = std::strchr(value, ';') ? ';' : ',';
            for (int32_t id : numbers(value, between))
                if (id && db->GetTextInfo(uint32_t(id)).empty()) note(id);
        }
        // The groups are separated by ';', and `numbers` returns the first number of each.
        const auto checkFirst = [&](const auto& find) {
            for (int32_t id : numbers(value, ';'))
                if (id && (id > UINT16_MAX || !find(uint16_t(id)))) note(id);
        };
        // In a list of rewards, `Kind` says what `Id` belongs to (Classes/Data/RewardKinds.h).
        const std::string_view name = attribute.name;
        const int reward = name == "Id" ? row.i32("Kind") : 0;
        if (items.contains(name) || reward == RewardItem)
            checkFirst([&](uint16_t id) { return db->GetItemDBInfo(id); });
        if (heroes.contains(name) || isOfHero(reward))
            checkFirst([&](uint16_t id) { return db->GetHeroInfo(id); });
        if (buildings.contains(name)) checkFirst([&](uint16_t id) { return db->GetBuildInfo(id); });
    });
    for (const std::string& line : missing) ADD_FAILURE() << line;
}

TEST_F(SampleWorld, pictures_that_the_tables_name_exist) {
    std::set<std::string> missing;
    const auto check = [&](const std::string& file, const std::string& path) {
        if (!engine::readFile(path) && !engine::readFile(path + ".pvr.ccz"))
            missing.insert(file + ": " + path);
    };
    eachAttribute([&](const std::string& file, const Row&, const DataFile::Attribute& attribute) {
        if (!std::strchr(attribute.value, '/')) return;  // the attribute isn't a list of paths
        std::istringstream paths(attribute.value);
        for (std::string path; std::getline(paths, path, ';');)
            if (path.find(".png") != path.npos) check(file, path);
    });
    for (int id = 1; id <= UINT16_MAX; ++id) {
        const T_ItemInfo* item = db->GetItemDBInfo(uint16_t(id));
        if (!item) continue;
        check("QZitem.xml", item->IconPath);
        if (item->SType) check("QZitem.xml", GetSTypeIconRes(item->SType));  // the item's shelf in the bag
    }
    for (const std::string& line : missing) ADD_FAILURE() << line;
}

// --- Values without which a fighter or a spell does nothing in a battle

constexpr size_t levels = 10;  // of soldiers and spells

TEST_F(SampleWorld, heroes_and_soldiers_have_the_values_that_battles_need) {
    for (const auto& [id, hero] : db->heroes()) {
        EXPECT_GT(hero->HP, 0) << id;
        EXPECT_NE(hero->Move_Type, 0) << id;  // else nothing could hit him
        EXPECT_TRUE(db->GetSkillInfo(uint16_t(hero->Skill1), 1)) << id;
        EXPECT_TRUE(!hero->NextID || db->GetHeroInfo(uint16_t(hero->NextID))) << id;
    }
    constexpr uint16_t soldiers = 8;
    for (uint16_t id = 1; id <= soldiers; ++id) {
        const T_SoldierInfo* soldier = db->GetSoldierInfo(id);
        ASSERT_TRUE(soldier) << id;
        EXPECT_NE(soldier->Move_Type, 0) << id;
        EXPECT_EQ(soldier->levels.size(), levels) << id;
        for (const SoldierDepend& need : soldier->needs)
            EXPECT_TRUE(db->GetSoldierInfo(uint16_t(need.id))) << id;
    }
}

TEST_F(SampleWorld, towers_can_attack_and_buildings_depend_on_others_that_exist) {
    for (const auto& [id, building] : db->buildings()) {
        const bool isTower =
            typeOf(*building) == HouseType::Defence && kindOf(*building) != HouseKind::HedgeWall;
        for (const T_BuildLvlInfo& level : building->Levels) {
            for (const BuildingDepend& need : level.UpgradeCondition)
                EXPECT_TRUE(db->GetBuildLvlInfo(uint16_t(need.First), uint8_t(need.Second)))
                    << id << " needs level " << need.Second << " of " << need.First;
            for (const BuildingDepend& next : level.Evolution)
                EXPECT_TRUE(db->GetBuildLvlInfo(uint16_t(next.First), uint8_t(next.Second))) << id;
            EXPECT_TRUE(!isTower || (level.Defense_Attack && level.Attack_Target)) << id;
        }
    }
}

TEST_F(SampleWorld, each_spell_has_a_look_and_a_skill_with_the_values_that_are_shown) {
    constexpr uint8_t spells[] = {1, 2, 3, 4, 5, 6, 7, 8, 12, 18, 19, 20};  // all of assets/tables/spells.xml
    for (uint8_t id : spells) EXPECT_TRUE(db->GetMagicLvlInfo(id, levels)) << int(id);

    std::set<std::pair<int, int>> looks;  // by spell and level
    const auto file = Tinyxml_loader::LoadDescription("xml/magic/MagicList.xml");
    for (Row spell : Row(file))
        for (Row level : spell) looks.insert({spell.i32("Id"), level.i32("level")});
    for (const auto& [id, spell] : db->magics())
        for (const T_MagicLvlInfo& level : spell->Levels) {
            // Without a look, the player loses the spell when casting it, and nothing happens.
            EXPECT_TRUE(looks.contains({id, level.index + 1})) << id << " has no look";
            const T_SkillInfo* skill = db->GetSkillInfo(uint16_t(level.SkillID));
            ASSERT_TRUE(skill) << id << " has no skill";
            if (level.Range == 0) continue;  // a guild's buff, whose values no page shows
            // The Spell Kitchen shows the values that the spell's skill has.
            EXPECT_EQ(skill->DamageValue, level.FixedAssault - level.FixedBlood) << id;
            EXPECT_EQ(skill->Cast_Range, level.Range) << id;
        }
}

// --- Lists that have to agree

// A new building or hero has to be entered into several lists.
TEST_F(SampleWorld, each_hero_in_the_manual_and_building_in_the_shop_can_be_obtained) {
    std::set<int> traded;
    eachAttribute([&](const std::string& file, const Row&, const DataFile::Attribute& attribute) {
        if (file == "HeroMatchProps.xml" && attribute.name == std::string_view("Id"))
            traded.insert(std::stoi(attribute.value));
    });
    for (const auto& [id, hero] : db->GetHeroManual()) {
        EXPECT_TRUE(traded.contains(id)) << id << " has no keepsake";
        EXPECT_GT(db->GetHeroClipNum(id), 0u) << id << " has no price";
        EXPECT_TRUE(db->GetHeroFateInfo(id)) << id << " has no valley";
    }
    EXPECT_EQ(db->fateHeroMax(), db->GetHeroManual().size()) << "HeroMax in fates.xml";
    ShopConfig::Instance()->Forget();
    const auto& allowed = db->GetBuildInfo(Houses::GreatLamp)->Levels.back().BuildingNum;
    for (const auto& [tab, shelf] : ShopConfig::Instance()->shelves())
        for (uint16_t house : shelf.buildings) EXPECT_TRUE(allowed.contains(house)) << house;
}

TEST_F(SampleWorld, a_town_can_store_the_price_of_its_next_great_lamp) {
    const auto& lamps = db->GetBuildInfo(Houses::GreatLamp)->Levels;
    for (size_t level = 1; level < lamps.size(); ++level) {
        const T_BuildLvlInfo& now = lamps[level - 1];
        const T_BuildLvlInfo* cellar = db->GetBuildLvlInfo(Houses::CoinCellar, now.Lvl);
        const int64_t room = int64_t(now.BuildingNum.at(Houses::CoinCellar)) * cellar->Resources_Stored;
        EXPECT_GE(room, lamps[level].Upgrade_Gold) << level;
        EXPECT_LE(room, INT32_MAX) << level;
    }
}

}  // namespace
