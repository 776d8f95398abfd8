// Runs the tool that makes the shipped files from assets/, on a few small files.
#include <chrono>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "tests/support/Assets.h"

namespace fs = std::filesystem;

namespace {

using testing::HasSubstr;

struct AssetsTest : testing::Test {
    fs::path folder = fs::temp_directory_path() / "assets";
    std::string said;  // what the last call of `make` has printed

    AssetsTest() { fs::create_directories(folder / "code"); }
    ~AssetsTest() override { fs::remove_all(folder); }

    // Both functions take paths inside `folder`.
    void write(const std::string& name, const std::string& text) const {
        fs::create_directories((folder / name).parent_path());
        std::ofstream(folder / name) << text;
    }
    std::string read(const std::string& name) const {
        std::stringstream text;
        text << std::ifstream(folder / name, std::ios::binary).rdbuf();
        return text.str();
    }

    // Runs the tool. The stream quotes paths, as folders may have a space in their names.
    bool run(const std::vector<fs::path>& paths, const std::string& option = "") const {
        std::stringstream command;
        command << fs::path(shippedAssets() + "../bin/assets") << ' ' << option;
        for (const fs::path& path : paths) command << ' ' << path;
        command << " >" << folder / "said"
                << " 2>&1";
        return std::system(command.str().c_str()) == 0;
    }
    // Makes the files in `ship` from those in `source`. Returns false if the tool has found a mistake.
    bool make() {
        const bool isFine = run({folder / "source", folder / "ship", folder / "code"});
        said = read("said");
        return isFine;
    }
};

}  // namespace

TEST_F(AssetsTest, only_changed_files_are_made_again_and_those_without_source_deleted) {
    const std::string art =
        R"(<Art><Part name="dot" r="{w/2}"><circle cx="{w/2}" cy="{w/2}" r="{r}" fill="{lit('#000000')}"/></Part>
        <Each n="1..3"><Picture file="dot{n}.png" width="{8*n}" height="8" w="8"><dot/></Picture></Each></Art>)";
    write("source/art/dots.xml", art);
    write("source/plain.txt", "as it is");
    ASSERT_TRUE(make()) << said;
    const auto before = fs::last_write_time(folder / "ship/dot1.png") - std::chrono::hours(1);
    for (const char* file : {"ship/dot1.png", "ship/dot3.png"}) fs::last_write_time(folder / file, before);

    const std::string width = "{8*n}";
    std::string changed = art;
    changed.replace(changed.find(width), width.size(), "{n==3 ? 9 : 8*n}");
    write("source/art/dots.xml", changed);
    fs::remove(folder / "source/plain.txt");
    ASSERT_TRUE(make()) << said;
    EXPECT_EQ(fs::last_write_time(folder / "ship/dot1.png"), before);
    EXPECT_GT(fs::last_write_time(folder / "ship/dot3.png"), before);
    EXPECT_FALSE(fs::exists(folder / "ship/plain.txt"));
}

TEST_F(AssetsTest, mistakes_are_named_with_their_place) {
    struct Case {
        std::vector<std::pair<std::string, std::string>> files;  // names and contents
        std::string mistake;
    };
    const Case cases[] = {
        {{{"text/en/a.xml", "<T><Text Id='7' Txt='Coins'/></T>"},
          {"text/en/b.xml", "<T><Text Id='7' Txt='Money'/></T>"}},
         "text 7 has two wordings, in assets/text/en/a.xml and assets/text/en/b.xml"},
        {{{"art/a.xml", "<Art>\n<Picture file='a.png' width='{wdth}' height='8'/></Art>"}},
         "assets/art/a.xml:2: nobody has set \"wdth\""},
        {{{"art/a.xml", "<Art><File name='a.xml'><A/></File></Art>"},
          {"art/b.xml", "<Art>\n<File name='a.xml'><B/></File></Art>"}},
         "assets/art/b.xml:2: something else is called a.xml, too"},
        {{{"art/a.xml", "<Art><Part name='tree'><path/></Part></Art>"},
          {"art/b.xml", "<Art><Part name='tree'><rect/></Part></Art>"}},
         "assets/art/b.xml: another part is named tree"},
        {{{"xml/act/UIEffect.xml", "<Effects><Glint id='7' kind='8'/><Light id='7' kind='8'/></Effects>"}},
         "assets/xml/act/UIEffect.xml has the number 7 twice"},
        {{{"art/a.xml",
           "<Art><Part name='tree' high='9'><path d='{high}'/></Part>\n"
           "<File name='a.xml'><A><tree hihg='5'/></A></File></Art>"}},
         "assets/art/a.xml:2: <tree> never uses hihg"},
    };
    for (const Case& c : cases) {
        fs::remove_all(folder / "source");
        for (const auto& [name, text] : c.files) write("source/" + name, text);
        EXPECT_FALSE(make()) << c.mistake;
        EXPECT_THAT(said, HasSubstr(c.mistake));
    }
}

TEST_F(AssetsTest, missing_pictures_are_reported_once) {
    write("source/ui/coin.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='8' height='8'/>");
    write("source/ui/a.xml", "<Layout Background='{1,ui/coin.png}' Image='{1,ui/dew.png}'/>");
    write("code/a.cpp", R"(show("ui/%s.png"); show("icon/%d.png");)");
    ASSERT_TRUE(make()) << said;
    EXPECT_THAT(said, HasSubstr("ui/dew.png  (assets/ui/a.xml)"));
    EXPECT_THAT(said, HasSubstr("icon/%d.png  (code/a.cpp)"));
    EXPECT_THAT(said, testing::Not(HasSubstr("coin")));
    ASSERT_TRUE(make());
    EXPECT_EQ(said, "");
}

TEST_F(AssetsTest, missing_translations_ship_in_english_and_outdated_ones_are_marked) {
    write("source/font/lang.xml",
          R"(<L><a Id="2" file="qz_data/text_en.xml"/><a Id="4" file="qz_data/text_de.xml"/>
        <a Id="3" file="qz_data/text_fr.xml"/></L>)");
    write("source/config.xml", "<Config/>");
    write("source/text/en/mail.xml", R"(<T><Text Id="1" Txt="Cancel"/><Text Id="2" Txt="%s has %d"/>
        <Text Id="3" Txt="Sell all"/><Text Id="4" Txt="New"/></T>)");
    const auto translate = [&](const std::string& text2) {
        write("source/text/de/all.xml",
              R"(<T><Text Id="1" Was="Cancel" Txt="Abbrechen"/><Text Id="2" Txt=")" + text2 +
                  R"("/><Text Id="3" Was="Sell" Txt="Verkaufen"/></T>)");
    };
    translate("%2$d hat %1$s");
    ASSERT_TRUE(make()) << said;
    EXPECT_THAT(said, HasSubstr("de: 1 texts missing, 1 outdated\nfr: 4 texts missing, 0 outdated\n"));
    for (const char* file : {"config_de.xml", "config_fr.xml", "qz_data/text_fr.xml"})
        EXPECT_TRUE(fs::exists(folder / "ship" / file)) << file;

    ASSERT_TRUE(run({folder / "source"}, "--texts de"));
    const std::string forTranslators = read("source/text/de/all.xml");
    for (const char* line :
         {R"(<Text Id="1" Was="Cancel" Txt="Abbrechen"/>)", R"(<!-- assets/text/en/mail.xml -->)",
          R"(<Text Id="2" Was="%s has %d" Txt="%2$d hat %1$s"/>)",
          R"(<Text Id="3" Was="Sell" Now="Sell all" Txt="Verkaufen"/>)",
          R"(<Text Id="4" Was="New" Txt=""/>)"})
        EXPECT_THAT(forTranslators, HasSubstr(line));

    translate("%d hat %d");
    EXPECT_FALSE(make());
    EXPECT_THAT(said, HasSubstr("text 2 has other placeholders than \"%s has %d\""));
}

TEST_F(AssetsTest, layouts_are_mirrored_for_languages_read_from_right_to_left) {
    constexpr std::pair<const char*, const char*> elements[] = {
        {R"(<Label X="5" W="9" TextAlignment="0"/>)", R"(<Label W="9" TextAlignment="2" Right="5"/>)"},
        {R"(<Label Right="7" W="9"/>)", R"(<Label W="9" X="7"/>)"},
        {R"(<Image Center="1" Image="{1,ui/base/back.png}"/>)",
         R"(<Image Center="1" Image="{1,ui/base/back.png}" Rotation="180"/>)"},
        {R"(<Label X="3" Mirror="0"/>)", R"(<Label X="3" Mirror="0"/>)"},
        {R"(<Canvas X="4" W="40" RectTouch="-2,0,12,9" Ipx="1" Side="0.25"/>)",
         R"(<Canvas W="40" RectTouch="30,0,12,9" Ipx="2" Side="0.75" Right="4"/>)"},
        {R"(<Canvas X="6" Mirror="inside"><Label X="2"/></Canvas>)",
         R"(<Canvas X="6" Mirror="inside"><Label Right="2"/></Canvas>)"},
        {R"(<Progress X="1"/>)", R"(<Progress Right="1" Direction="1"/>)"},
        // Two labels that touch each other show a number such as "3/5". Their order stays the same.
        {R"(<Label X="10" W="20" TextAlignment="2"/><Label X="30" W="40" TextAlignment="0"/>)",
         R"(<Label W="20" TextAlignment="2" Right="50"/><Label W="40" TextAlignment="0" Right="10"/>)"},
    };
    std::string layout, mirrored;
    for (const auto& [before, after] : elements) {
        layout += before;
        mirrored += after;
    }
    write("source/ui/Mail/a.xml", "<Layout>" + layout + "</Layout>");
    ASSERT_TRUE(make()) << said;
    EXPECT_EQ(read("ship/ui/arab/a.xml"), "<Layout>" + mirrored + "</Layout>");
    EXPECT_TRUE(fs::exists(folder / "ship/ui/left/a.xml"));
}

TEST_F(AssetsTest, the_layouts_of_all_features_ship_in_one_folder) {
    write("source/ui/Mail/email.xml", "<Layout Name=\"EmailFrame\"/>");
    write("source/ui/base/window.xml", "<Layout Name=\"window\"/>");
    ASSERT_TRUE(make()) << said;
    EXPECT_TRUE(fs::exists(folder / "ship/ui/email.xml"));
    EXPECT_TRUE(fs::exists(folder / "ship/ui/base/window.xml"));
    EXPECT_FALSE(fs::exists(folder / "ship/ui/Mail"));

    write("source/ui/Chat/email.xml", "<Layout Name=\"ChatFrame\"/>");
    EXPECT_FALSE(make());
    EXPECT_THAT(said, HasSubstr("another feature has a layout of that name"));
}

TEST_F(AssetsTest, music_plays_its_tunes_in_turn) {
    const auto makeWithOrder = [this](const std::string& order) {
        write("source/sound/music.xml", "<Sounds><Sound id='1' name='home' order='" + order + R"('>
            <Tune name="up" length="1"><Voice beat="0.5">C4 E4</Voice></Tune>
            <Tune name="chords" length="2"><Voice beat="0.5" bar="1 3+5" from="G3">C Am</Voice></Tune></Sound></Sounds>)");
        return make();
    };
    // The head of the file's last page has the number of samples so far.
    const auto seconds = [this] {
        constexpr size_t samplesInHead = 6;
        constexpr int samplesASecond = 22'050;
        const std::string music = read("ship/sound/home.ogg");
        const size_t page = music.rfind("OggS");
        int64_t samples = 0;
        if (page != std::string::npos) std::memcpy(&samples, &music[page + samplesInHead], sizeof samples);
        return double(samples) / samplesASecond;
    };
    ASSERT_TRUE(makeWithOrder("up chords up+5")) << said;
    EXPECT_NEAR(seconds(), 1 + 2 + 1, 0.01);
    EXPECT_FALSE(makeWithOrder("up down"));
    EXPECT_THAT(said, HasSubstr("there is no tune \"down\""));
}

// Returns how loud the loudest fifth of a second of a WAV file is on a phone, in dB of full scale. Its small
// loudspeaker plays hardly anything below 450 Hz.
static double loudnessOnPhone(const std::string& wav) {
    constexpr size_t head = 44, moment = 22'050 / 5;
    constexpr double lowPart = 0.12;  // how far a filter for up to 450 Hz follows each sample
    std::vector<double> energy{0};    // of all samples so far
    double low = 0, lower = 0, most = 0;
    for (size_t at = head; at + 1 < wav.size(); at += 2) {
        int16_t sample = 0;
        std::memcpy(&sample, &wav[at], sizeof sample);
        low += lowPart * (sample / 32'768. - low);
        const double high = sample / 32'768. - low;
        lower += lowPart * (high - lower);
        energy.push_back(energy.back() + (high - lower) * (high - lower));
        if (energy.size() > moment) most = std::max(most, energy.back() - energy[energy.size() - 1 - moment]);
    }
    return 10 * std::log10(most / moment);
}

TEST_F(AssetsTest, each_sound_of_the_game_is_heard_over_the_music_on_a_phone) {
    for (const char* scores : {"effects.xml", "adventures.xml", "dungeons.xml"}) {
        fs::create_directories(folder / "source/sound");
        fs::copy(fs::path("assets/sound") / scores, folder / "source/sound");
    }
    ASSERT_TRUE(make()) << said;
    int count = 0;
    for (const auto& file : fs::directory_iterator(folder / "ship/sound")) {
        if (file.path().extension() != ".wav") continue;
        ++count;
        EXPECT_GT(loudnessOnPhone(read(fs::relative(file.path(), folder))), -26) << file.path().filename();
    }
    EXPECT_GT(count, 40);
}

// A text that nobody has translated would appear in English. `tools/texts` adds it to the translators' files.
TEST_F(AssetsTest, all_texts_of_the_game_are_translated) {
    fs::copy("assets", folder / "source", fs::copy_options::recursive);
    for (const char* language : {"ar", "de", "fr", "zh"}) {
        ASSERT_TRUE(run({folder / "source"}, std::string("--texts ") + language));
        std::ifstream texts(folder / "source/text" / language / "all.xml");
        int count = 0;
        for (std::string line; std::getline(texts, line);) {
            if (line.find("<Text ") != std::string::npos) ++count;
            const bool isMissing = line.find(R"( Txt=""/>)") != std::string::npos,
                       isOutdated = line.find(R"( Now=")") != std::string::npos;
            EXPECT_FALSE(isMissing || isOutdated) << language << ": " << line;
        }
        EXPECT_GT(count, 4'000) << language;
    }
}
