// Videos of battles: the file, byte for byte; what a battle writes; and that a replay shows the same battle.
#include <filesystem>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Battle/video/BattleRecorder.h"
#include "Classes/Battle/video/GameBattlePlayer.h"
#include "Classes/Battle/video/VideoFileManager.h"
#include "engine/files/Files.h"
#include "tests/Battle/BattleTest.h"
#include "tests/support/Assets.h"

using namespace std::string_literals;

namespace {

template <class T>
std::string_view bytesOf(const T& value) {
    return {reinterpret_cast<const char*>(&value), sizeof value};
}

// Returns a whole video file with these frames.
std::string fileOf(const video::Frames& frames, video::Foot foot = {}) {
    foot.records = 0;
    const std::string records = video::write(frames, foot.records);
    return std::string(bytesOf(video::Head{})) + records + video::write(foot);
}

}  // namespace

TEST(Video, partly_filled_records_have_another_kind_than_full_ones) {
    constexpr uint16_t left = 3;  // units that have no room in the first record
    video::Frames frames;
    for (uint16_t i = 0; i < video::Init::Slots + left; ++i)
        frames[uint16_t(100 + i)].inits.push_back({.id = i});
    frames[130].commands.resize(3);
    frames[341].moves.push_back({.slot = 2, .x = 7});
    uint16_t records = 0;
    const std::string bytes = video::write(frames, records);
    EXPECT_EQ(records, 4);
    EXPECT_EQ(uint8_t(bytes[0]), 16);
    // A full record has 929 bytes. The others begin with their kind and their length: 112, 128 and 12 bytes.
    constexpr size_t full = 929, head = 3, inits = full, commands = inits + head + 112,
                     moves = commands + head + 128;
    EXPECT_EQ(bytes.substr(inits, head), "\x11\x70\0"s);
    EXPECT_EQ(bytes.substr(commands, head), "\x51\x80\0"s);
    EXPECT_EQ(bytes.substr(moves, head), "\x41\x0c\0"s);

    const auto video = video::read(fileOf(frames, {.frames = 300}));
    ASSERT_TRUE(video);
    EXPECT_EQ(video->foot.frames, 300);
    EXPECT_EQ(video->frames.at(139).inits.at(0).id, 39);
    EXPECT_EQ(video->frames.at(130).commands.size(), 3u);
    EXPECT_EQ(video->frames.at(341).moves.at(0).x, 7);
}

TEST(Video, damaged_files_are_refused) {
    video::Frames frames;
    frames[1].sections.resize(2);
    const std::string good = fileOf(frames);
    EXPECT_TRUE(video::read(good));
    for (size_t length = 0; length < good.size(); ++length)
        EXPECT_FALSE(video::read(good.substr(0, length))) << length;

    const struct {
        const char* fault;
        size_t at;
        int value;
    } changes[] = {
        {"a newer format", offsetof(video::Head, format), (video::Head::LastFormat + 1) & 0xff},
        {"fewer records than the foot counts",
         good.size() - sizeof(video::Foot) + offsetof(video::Foot, records), 2},
        // The number of entries follows the record's kind, length and frame.
        {"fewer entries than the record counts", sizeof(video::Head) + 1 + 2 + 2, 29},
    };
    for (const auto& [fault, at, value] : changes) {
        std::string damaged = good;
        damaged[at] = char(value);
        EXPECT_FALSE(video::read(damaged)) << fault;
    }
}

// Such videos would take too much memory.
TEST(Video, files_with_too_many_units_or_events_are_refused) {
    video::Frames crowd;
    for (uint16_t frame = 1; frame <= 10; ++frame) crowd[frame].inits.resize(video::MostInits / 10);
    EXPECT_TRUE(video::read(fileOf(crowd)));
    crowd[11].inits.resize(1);
    EXPECT_FALSE(video::read(fileOf(crowd)));

    // The number of events is limited, in each frame and in the whole video.
    video::Frames blows;
    for (uint16_t frame = 1; frame <= video::MostEntries / video::MostAtOnce; ++frame)
        blows[frame].commands.resize(video::MostAtOnce);
    EXPECT_TRUE(video::read(fileOf(blows)));
    blows[0].commands.resize(1);
    EXPECT_FALSE(video::read(fileOf(blows)));
    EXPECT_FALSE(
        video::read(fileOf({{1, {.commands = std::vector<video::Command>(video::MostAtOnce + 1)}}})));
}

TEST(Video, is_the_same_after_packing_and_unpacking) {
    std::string raw(200'000, 0);
    for (size_t i = 0; i < raw.size(); ++i) raw[i] = char(i * i >> 3);
    const std::string packed = VideoFileManager::packVideo(raw);
    std::string back;
    EXPECT_TRUE(VideoFileManager::unpackVideo(packed, back));
    EXPECT_EQ(back, raw);
    EXPECT_FALSE(VideoFileManager::unpackVideo(packed.substr(0, packed.size() - 1), back));
    EXPECT_FALSE(VideoFileManager::unpackVideo("", back));
}

// Counts the events that a battle shows.
struct Witness : BattleView {
    using BattleView::on;
    void on(const battle::Enters& e) override { ++entered[int(e.unit.type)]; }
    void on(const battle::Hits& e) override { ++hits, damage += e.damage; }
    void on(const battle::Falls& e) override { fallen.push_back(e.unit.primaryId); }
    void on(const battle::Casts& e) override { casts += e.shown; }
    void on(const battle::Ends&) override { ended = true; }
    void on(const battle::ChangesShape& e) override { shapes.push_back(e.hero); }
    std::map<int, int> entered;  // how many units have entered, by type
    int hits = 0, casts = 0;
    int64_t damage = 0;
    std::vector<uint16_t> fallen, shapes;  // ids of dead units, and the heroes into whom others have changed
    bool ended = false;
};

// A battle whose video is written to a file.
struct RecordedTest : BattleTest, BattleScreen {
    RecordedTest() {
        engine::hostFolders(shippedAssets(), folder);
        BattleHub::get().screens.push_back(this);
        BattleHub::get().reportId = Report;
        battle.views.add(&recorder);
        battle.views.add(&seen);
    }
    ~RecordedTest() override {
        std::erase(BattleHub::get().screens, this);
        BattleHub::get().reportId = 0;
        std::filesystem::remove_all(folder);
    }
    // Reads the video's file, and unpacks it.
    std::optional<video::Video> recorded() const {
        const std::string file = folder + "UP/" + std::to_string(Report) + ".gz";
        std::string raw;
        if (!VideoFileManager::unpackVideo(engine::readFile(file).value_or(""), raw)) return std::nullopt;
        return video::read(raw);
    }
    E_BattleStatus GetStatus() const override { return status; }

    static constexpr int Report = 77;  // id of the battle's report, and so of its video
    const std::string folder = testing::TempDir() + "video/";
    E_BattleStatus status = BattlePrepares;
    BattleRecorder recorder{battle};
    Witness seen;
};

TEST_F(RecordedTest, a_replay_shows_the_same_battle) {
    const uint16_t mill = house(900, {44, 40}).primaryId;
    T_HeroInfo guard = fighter(600, 60);
    guard.Move_Speed = 200;
    defender(guard, {46, 46});
    start();
    frames(90);  // the video doesn't contain the time before the attack
    status = BattleRuns;
    T_HeroInfo raider = fighter(2000, 150);
    raider.Move_Speed = 300;
    raider.Skill1 = skill({.Cast_Type = SkillPlace::AroundCaster,
                           .Cast_Range = 3,
                           .Cast_MaxEffectNum = 5,
                           .Enhance = 1,
                           .DamageValue = 20});
    CBaseSoldier& hero = attacker(raider, {36, 40});
    const uint16_t other = attacker(raider, {36, 36}).staticId;
    hero.target = &hero;
    // The effect changes him into another hero.
    cast(hero, skill({.Target_Type = SkillSide::Own,
                      .Cast_Type = SkillPlace::Caster,
                      .LastTime = 500,
                      .BufferType = {Buff::Shape},
                      .BufferValue = {other}}));
    int length = 0;  // frames
    for (; !battle.IsEnd() && length < 3000; ++length) frames(1);
    ASSERT_TRUE(battle.IsEnd());
    EXPECT_GT(seen.casts, 0);

    auto video = recorded();
    ASSERT_TRUE(video);
    EXPECT_NEAR(video->foot.frames, length, 2);

    GameBattlePlayer player(rows);
    Witness replayed;
    player.views.add(&replayed);
    player.GameVideoBegin(std::move(*video));
    while (player.GetVideoPlaying()) player.GameVideoPlay();
    EXPECT_EQ(replayed.entered, seen.entered);
    EXPECT_EQ(replayed.hits, seen.hits);
    EXPECT_EQ(replayed.damage, seen.damage);
    EXPECT_EQ(replayed.casts, seen.casts);
    EXPECT_EQ(replayed.fallen, seen.fallen);
    EXPECT_EQ(replayed.shapes, seen.shapes);
    EXPECT_FALSE(seen.shapes.empty());
    EXPECT_EQ(replayed.fallen.back(), mill);
    EXPECT_TRUE(replayed.ended);
}
