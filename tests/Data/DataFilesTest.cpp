// Data files in all their shipped forms, broken ones included, and the registry that reads them.
#include <filesystem>

#include "Classes/Data/Lists.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Platform/base/Globals.h"
#include "tests/support/DataTest.h"

namespace {

std::string int32(int32_t value) { return {reinterpret_cast<const char*>(&value), 4}; }

std::string scrambled(std::string text, char key) {
    for (char& c : text) c = char(c ^ key);
    return text;
}

std::string keyEntry(const std::string& path, char key) {
    return char(path.size()) + scrambled(path, key) + key;
}

std::string archiveEntry(const std::string& name, int32_t offset, int32_t size) {
    return char(name.size()) + name + int32(offset) + int32(size) + '\0';
}

using DataFiles = DataTest;

TEST_F(DataFiles, scrambled_tables_are_read_with_the_key_of_their_path) {
    std::string index = keyEntry("qz_data/Building.xml", 0x5a) + keyEntry("qz_data/Hero.xml", 0x11);
    ship("qz_data/sb.data", int32(int32_t(index.size())) + index);
    ship("qz_data/Building.xml", scrambled("<B><Row Id='7'/></B>", 0x5a));
    ship("qz_data/Plain.xml", "<P Id='8'/>");
    write("tmp/Building.xml", scrambled("<B><Row Id='9'/></B>", 0x5a));

    auto id = [](const Tinyxml_loader::Document& document) { return Row(document).child().i32("Id"); };
    EXPECT_EQ(id(Tinyxml_loader::LoadTiXmlCodument("qz_data/Building.xml")), 7);
    EXPECT_EQ(id(Tinyxml_loader::LoadTiXmlCodumentOnTmp("qz_data/Building.xml")), 9);
    EXPECT_EQ(Row(Tinyxml_loader::LoadTiXmlCodument("qz_data/Plain.xml")).i32("Id"), 8);
    EXPECT_EQ(Tinyxml_loader::LoadTiXmlCodument("qz_data/None.xml", false), nullptr);
}

TEST_F(DataFiles, archive_entries_lie_in_one_of_two_files) {
    std::string index = archiveEntry("first", 3, 4) + archiveEntry("second", 1'024'000, 5) +
                        archiveEntry("beyond", 5, 400) + archiveEntry("huge", INT32_MAX, INT32_MAX) +
                        archiveEntry("negative", -8, 4);
    ship("xml/sb.data", int32(int32_t(index.size())) + index + "...<a/>");
    ship("xml/sb2.data", "<bb/>");
    EXPECT_EQ(Tinyxml_loader::LoadDataFromSBData("first"), "<a/>");
    EXPECT_EQ(Tinyxml_loader::LoadDataFromSBData("second"), "<bb/>");
    for (const char* name : {"beyond", "huge", "negative", "unknown"})
        EXPECT_EQ(Tinyxml_loader::LoadDataFromSBData(name), std::nullopt) << name;

    ship("xml/sb2.data", "<cc/>");
    EXPECT_EQ(Tinyxml_loader::LoadDataFromSBData("second"), "<bb/>");  // the old text, from memory
    Tinyxml_loader::ReleaseSBData();
    EXPECT_STREQ(Row(Tinyxml_loader::LoadTiXmlCodumentFromData("second")).element(), "cc");
}

TEST_F(DataFiles, an_index_with_a_wrong_length_is_read_as_far_as_it_goes) {
    std::string entry = archiveEntry("kept", 0, 0);
    for (int32_t length : {int32_t(entry.size()) + 9000, INT32_MAX}) {
        ship("xml/sb.data", int32(length) + entry + "\x40no");
        Tinyxml_loader::Forget();
        EXPECT_EQ(Tinyxml_loader::LoadDataFromSBData("cut"), std::nullopt);
    }
    ship("qz_data/sb.data", int32(-5) + "\xff");
    EXPECT_EQ(Tinyxml_loader::LoadTiXmlCodument("qz_data/None.xml", false), nullptr);
}

TEST_F(DataFiles, a_damaged_update_does_not_hide_the_table_that_ships) {
    ship("qz_data/Soldier.xml",
         "<S><Soldier Id='3' NeedLvl='1,2;5,6;'><L Lvl='1' HP='150'/></Soldier>"
         "<Soldier Id='3' Space='9'/></S>");
    write("tmp/Soldier.xml", "<S><Soldier Id='3' Space='5'>");
    g_bLoadDBFormTmp = true;
    StaticDB db;
    const T_SoldierInfo* soldier = db.GetSoldierInfo(3);
    g_bLoadDBFormTmp = false;
    ASSERT_TRUE(soldier);
    EXPECT_EQ(soldier->Space, 0);  // from the first of two rows with this id
    ASSERT_EQ(soldier->needs.size(), 2u);
    EXPECT_EQ(soldier->needs[1].level, 6);
    EXPECT_EQ(db.GetSoldierLvlInfo(3, 1)->HP, 150);
    EXPECT_EQ(db.GetSoldierLvlInfo(3, 0), nullptr);
    EXPECT_EQ(db.GetSoldierLvlInfo(3, 2), nullptr);
}

TEST_F(DataFiles, loading_step_by_step_ends_even_if_files_are_missing) {
    StaticDB db;
    int32_t counter = 0;
    int calls = 1;
    while (!db.InitData(counter)) ++calls;
    EXPECT_EQ(calls, StaticDB::lastTable + 1);
    EXPECT_TRUE(db.InitData(counter));
    EXPECT_EQ(db.GetSoldierInfo(3), nullptr);
}

TEST_F(DataFiles, texts_start_in_the_default_language_and_stay_valid_when_it_changes) {
    ship("font/lang.xml",
         "<L default='2' FontRoot='font/'><a Id='2' file='en.xml' Font='font/en/' FontFixed='-2'/>"
         "<a Id='3' file='fr.xml'/></L>");
    ship("en.xml",
         "<T><g><t Id='1203' Txt='old'/><t Txt='lost'/></g><g><t Id='1203' Txt='Hill'/><t Id='500' "
         "Txt='a'/></g></T>");
    ship("fr.xml", "<T><g><t Id='1203' Txt='Colline'/></g></T>");
    StaticDB db;
    EXPECT_EQ(db.GetTextInfo(1203), "");  // before the list of languages is read
    db.Init();
    EXPECT_EQ(g_Lang, 2);
    EXPECT_EQ(g_FontFixed, -2);
    EXPECT_EQ(g_strFontFolder, "font/en/");
    EXPECT_EQ(db.GetTextInfo(1203), "Hill");
    EXPECT_EQ(db.GetTextInfo(7), "");
    const std::string& held = db.GetTextInfo(1203);

    g_Lang = 3;
    EXPECT_TRUE(db.LoadTextInfo());
    EXPECT_EQ(db.GetTextInfo(1203), "Colline");
    EXPECT_EQ(db.GetTextInfo(500), "a");
    EXPECT_EQ(held, "Hill");  // a screen may still show it
    g_Lang = 9;
    EXPECT_FALSE(db.LoadTextInfo());
    db.Init();  // on a device with a language that the game lacks
    EXPECT_EQ(g_Lang, 2);
}

// Checks that files are parsed as any XML library would parse them.
TEST_F(DataFiles, xml_is_parsed_by_the_standard_and_damaged_files_are_refused) {
    auto text = [](auto&& self, const Row& row) -> std::string {
        std::string all = row.element();
        for (const DataFile::Attribute& a : row.attributes())
            all += std::string(" ") + a.name + "=" + a.value;
        for (Row child : row) all += "(" + self(self, child) + ")";
        return all;
    };
    auto read = [&](const char* file) {
        const DataFile data(file);
        EXPECT_FALSE(data.Error()) << file << data.ErrorStr();
        return text(text, Row(&data));
    };
    EXPECT_EQ(read("\xEF\xBB\xBF<?xml version='1.0'?><!-- <no> --><a b = 'x' c=\"it's\"><d/><e >words<f "
                   "g=''/></e ></a>"),
              "a b=x c=it's(d)(e(f g=))");
    EXPECT_EQ(read("<a b='&lt;&amp;lt;&#65;&#x4e2d;&#128012;' c='1\r\n2'/>"),
              "a b=<&lt;A\u4e2d\U0001F40C c=1\n2");
    EXPECT_EQ(read("<!-- nothing here -->"), "");
    for (const char* damaged : {"", "words", "<a>", "<a></b>", "<a></ab>", "</a>", "<a b></a>", "<a b=1/>",
                                "<a b='1/>", "<a b='1'", "<a><b></a></b>", "<a><!-- </a>", "<", "<a/><"}) {
        const DataFile data(damaged);
        EXPECT_FALSE(data.RootElement()) << damaged;
    }
}

TEST(Row, numbers_are_cut_to_their_width_and_missing_ones_are_zero) {
    auto document =
        Tinyxml_loader::LoadTiXmlCodumentOnData("<R a='300' b=' -7x' c='4294967295' d='x' e='1.5'/>");
    Row row(document);
    EXPECT_EQ(row.f32("e"), 1.5f);
    EXPECT_EQ(row.u8("a"), 44);
    EXPECT_EQ(row.i16("b"), -7);
    EXPECT_EQ(row.u32("c"), 4294967295u);
    EXPECT_EQ(row.i32("d"), 0);
    EXPECT_STREQ(row.text("none"), "");
    int field = 5;
    row.read({{"none", &field}});
    EXPECT_EQ(field, 5);
    row.read({{"a", &field}});
    EXPECT_EQ(field, 300);
    EXPECT_EQ(Row().child().child().i32("a"), 0);
    for (Row none : Row()) FAIL() << none.element();
}

TEST(Lists, leave_out_groups_with_a_wrong_count_of_numbers) {
    auto pair = [](const auto& n) { return std::pair(n[0], n[1]); };
    using Pairs = std::vector<std::pair<int, int>>;
    EXPECT_EQ(groups<2>("1,2;3;4,5,6;7,8;", Count::Exactly, pair), (Pairs{{1, 2}, {7, 8}}));
    EXPECT_EQ(groups<2>("1,2;3;4,5,6;7,8;", Count::AtLeast, pair), (Pairs{{1, 2}, {4, 5}, {7, 8}}));
    EXPECT_EQ(groups<2>("", Count::AtLeast, pair), Pairs());
    EXPECT_EQ(numbers("3,,5"), (std::vector<int>{3, 5}));
}

}  // namespace
