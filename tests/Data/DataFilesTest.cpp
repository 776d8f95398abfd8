// Data files in all their shipped forms, broken ones included, and the registry that reads them.
#include "Classes/Data/Lists.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Languages.h"
#include "tests/support/DataTest.h"

namespace {

struct DataFiles : DataTest {
    ~DataFiles() override { g_bLoadDBFormTmp = false; }
};

// --- Encrypted files and the packed archive

std::string int32(int32_t value) { return {reinterpret_cast<const char*>(&value), sizeof value}; }
std::string withLength(const std::string& index) { return int32(int32_t(index.size())) + index; }

std::string scrambled(std::string text, char key) {
    for (char& c : text) c = char(c ^ key);
    return text;
}

std::string keyEntry(const std::string& path, char key) {
    return char(path.size()) + scrambled(path, key) + key;
}

std::string archiveEntry(const std::string& name, int32_t offset, int32_t size) {
    constexpr char unused = 0;
    return char(name.size()) + name + int32(offset) + int32(size) + unused;
}

constexpr int32_t secondFile = 1'024'000;  // archive entries from this offset on are in the second file

TEST_F(DataFiles, scrambled_tables_are_read_with_the_key_of_their_path) {
    constexpr char key = 0x5a, another = 0x11;
    ship("qz_data/sb.data",
         withLength(keyEntry("qz_data/Building.xml", key) + keyEntry("qz_data/Hero.xml", another)));
    ship("qz_data/Building.xml", scrambled("<B Id='7'/>", key));
    ship("qz_data/Plain.xml", "<P Id='8'/>");
    write("tmp/Building.xml", scrambled("<B Id='9'/>", key));

    auto id = [](const Tinyxml_loader::Document& document) { return Row(document).i32("Id"); };
    EXPECT_EQ(id(Tinyxml_loader::LoadTiXmlCodument("qz_data/Building.xml")), 7);
    EXPECT_EQ(id(Tinyxml_loader::LoadTiXmlCodument("qz_data/Plain.xml")), 8);
    EXPECT_EQ(id(Tinyxml_loader::LoadTiXmlCodumentOnTmp("qz_data/Building.xml")), 9);
    EXPECT_EQ(Tinyxml_loader::LoadTiXmlCodument("qz_data/None.xml"), nullptr);
}

TEST_F(DataFiles, archive_entries_lie_in_one_of_two_files) {
    const std::string first = "<a/>", second = "<bb/>", before = "...";
    ship("xml/sb.data",
         withLength(archiveEntry("first", int32_t(before.size()), int32_t(first.size())) +
                    archiveEntry("second", secondFile, int32_t(second.size())) +
                    archiveEntry("beyond", 5, 400) + archiveEntry("huge", INT32_MAX, INT32_MAX) +
                    archiveEntry("negative", -8, 4)) +
             before + first);
    ship("xml/sb2.data", second);
    EXPECT_EQ(Tinyxml_loader::LoadDataFromSBData("first"), first);
    EXPECT_EQ(Tinyxml_loader::LoadDataFromSBData("second"), second);
    for (const char* name : {"beyond", "huge", "negative", "unknown"})
        EXPECT_EQ(Tinyxml_loader::LoadDataFromSBData(name), std::nullopt) << name;

    ship("xml/sb2.data", "<cc/>");
    EXPECT_EQ(Tinyxml_loader::LoadDataFromSBData("second"), second);  // the old text, from memory
    Tinyxml_loader::ReleaseSBData();
    EXPECT_STREQ(Row(Tinyxml_loader::LoadTiXmlCodumentFromData("second")).element(), "cc");
}

TEST_F(DataFiles, an_index_with_a_wrong_length_is_read_as_far_as_it_goes) {
    const std::string text = "<a/>", whole = archiveEntry("kept", secondFile, int32_t(text.size())),
                      cut = "\x40no";  // the name should have 64 bytes, but ends after two
    ship("xml/sb2.data", text);
    for (int32_t length : {int32_t(whole.size()) + 9000, INT32_MAX}) {
        ship("xml/sb.data", int32(length) + whole + cut);
        Tinyxml_loader::Forget();
        EXPECT_EQ(Tinyxml_loader::LoadDataFromSBData("kept"), text);
        EXPECT_EQ(Tinyxml_loader::LoadDataFromSBData("cut"), std::nullopt);
    }
    constexpr int32_t negativeLength = -5;
    ship("qz_data/sb.data", int32(negativeLength) + "\xff");
    EXPECT_EQ(Tinyxml_loader::LoadTiXmlCodument("qz_data/None.xml"), nullptr);
}

// --- The registry of tables

TEST_F(DataFiles, a_damaged_update_does_not_hide_the_table_that_ships) {
    constexpr uint16_t ramTeam = 3;
    ship("qz_data/Soldier.xml", R"(<S>
        <Soldier Id='3' NeedLvl='1,2;5,6;'><L Lvl='1' HP='150'/></Soldier>
        <Soldier Id='3' Space='9'/></S>)");
    write("tmp/Soldier.xml", "<S><Soldier Id='3' Space='5'>");
    g_bLoadDBFormTmp = true;
    StaticDB db;
    const T_SoldierInfo* soldier = db.GetSoldierInfo(ramTeam);
    ASSERT_TRUE(soldier);
    EXPECT_EQ(soldier->Space, 0);  // from the first of two rows with this id
    ASSERT_EQ(soldier->needs.size(), 2u);
    EXPECT_EQ(soldier->needs[1].level, 6);
    EXPECT_EQ(db.GetSoldierLvlInfo(ramTeam, 1)->HP, 150);
    for (uint8_t missing : {0, 2}) EXPECT_EQ(db.GetSoldierLvlInfo(ramTeam, missing), nullptr);
}

TEST_F(DataFiles, loading_step_by_step_ends_even_if_files_are_missing) {
    StaticDB db;
    int32_t counter = 0;
    int calls = 1;
    while (!db.InitData(counter)) ++calls;
    EXPECT_EQ(calls, db.lastTable() + 1);  // one call for each table; tables count from 0
    EXPECT_TRUE(db.InitData(counter));
    EXPECT_EQ(db.GetSoldierInfo(3), nullptr);
}

TEST_F(DataFiles, texts_start_in_the_default_language_and_stay_valid_when_it_changes) {
    ship("font/lang.xml", R"(<L default='2' FontRoot='font/'>
        <a Id='2' file='en.xml' Font='font/en/' FontFixed='-2'/>
        <a Id='3' file='fr.xml'/></L>)");
    ship("en.xml", R"(<T>
        <g><t Id='1203' Txt='old'/><t Txt='lost'/></g>
        <g><t Id='1203' Txt='Hill'/><t Id='500' Txt='a'/></g></T>)");
    ship("fr.xml", "<T><g><t Id='1203' Txt='Colline'/></g></T>");
    constexpr uint32_t hill = 1203, onlyInEnglish = 500, unknown = 7;
    StaticDB db;
    EXPECT_EQ(db.GetTextInfo(hill), "");  // before the list of languages is read
    db.Init();
    EXPECT_EQ(g_Lang, Language::English);
    EXPECT_EQ(g_FontFixed, -2);
    EXPECT_EQ(g_strFontFolder, "font/en/");
    EXPECT_EQ(db.GetTextInfo(hill), "Hill");
    EXPECT_EQ(db.GetTextInfo(unknown), "");
    const std::string& held = db.GetTextInfo(hill);

    g_Lang = Language::French;
    EXPECT_TRUE(db.LoadTextInfo());
    EXPECT_EQ(db.GetTextInfo(hill), "Colline");
    EXPECT_EQ(db.GetTextInfo(onlyInEnglish), "a");
    EXPECT_EQ(held, "Hill");  // a screen may still show it
    g_Lang = Language::Thai;  // a language that the game lacks
    EXPECT_FALSE(db.LoadTextInfo());
    db.Init();
    EXPECT_EQ(g_Lang, Language::English);
}

// --- Elements and their attributes

// Writes an element as "name attribute=value(child)(child)".
std::string outlineOf(const Row& row) {
    std::string all = row.element();
    for (const DataFile::Attribute& a : row.attributes()) all += std::string(" ") + a.name + "=" + a.value;
    for (Row child : row) all += "(" + outlineOf(child) + ")";
    return all;
}

TEST_F(DataFiles, xml_is_parsed_by_the_standard_and_damaged_files_are_refused) {
    auto read = [](const char* file) {
        const DataFile data(file);
        EXPECT_FALSE(data.Error()) << file << data.ErrorStr();
        return outlineOf(Row(&data));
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
    EXPECT_EQ(row.u8("a"), 300 % 256);
    EXPECT_EQ(row.i16("b"), -7);
    EXPECT_EQ(row.u32("c"), 4294967295u);
    EXPECT_EQ(row.i32("d"), 0);
    EXPECT_STREQ(row.text("none"), "");
    int field = 5;
    row.read({{"none", &field}});
    EXPECT_EQ(field, 5);  // unchanged, since the attribute is missing
    row.read({{"a", &field}});
    EXPECT_EQ(field, 300);
    EXPECT_EQ(Row().child().child().i32("a"), 0);
    for (Row none : Row()) FAIL() << none.element();
}

TEST(Row, values_that_are_read_as_other_numbers_are_reported) {
    std::string misread;
    numberIsMisread = [&](const std::string& attribute, const std::string& value) {
        misread += attribute + "=" + value + ";";
    };
    const auto document = Tinyxml_loader::LoadTiXmlCodumentOnData(
        "<R a='300' b='5o' c='1.5' d='x' e='1,l5' f='0.1' g=' -7 ' h=''/>");
    const Row row(document);
    int b = 0;
    row.read({{"b", &b}});
    EXPECT_EQ(row.u8("a") + row.i32("c") + row.i32("d") + row.i32("g") + row.i32("h"), 300 % 256 + 1 - 7);
    EXPECT_EQ(row.f32("f"), 0.1f);
    EXPECT_EQ(numbers(row.text("e")), (std::vector<int>{1, 0}));
    numberIsMisread = nullptr;
    EXPECT_EQ(misread, "b=5o;a=300;c=1.5;d=x;=l5;");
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
