// A restless player: three fingers tap, hold and drag at the same time, on buttons, on figures of the map and
// anywhere else. He presses keys and types, and his phone sleeps or loses its connection. The game must
// neither crash nor hang. Afterwards he gets home, and his town shows what the servers know.
//
// He begins in his town and in the layout editor. FUZZ_MODE names other modes instead of the editor, as in
// tools/sheet/Modes.cpp and separated by commas; if it is empty, all are tried. FUZZ_SEED sets the first seed,
// FUZZ_ROUNDS how many are tried in each mode.
#include <algorithm>
#include <array>
#include <memory>

#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/SelfScene.h"
#include "Classes/Logic/scene/map/ModifyableMap.h"
#include "Classes/Platform/RemoteControl.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Base/ShadeFrame.h"
#include "Classes/Widgets/D_Control.h"
#include "engine/scene/Director.h"
#include "engine/scene/Host.h"
#include "engine/scene/Keys.h"
#include "engine/scene/Touch.h"
#include "server/Purse.h"
#include "server/Town.h"
#include "tests/fuzz/CopiedGame.h"
#include "tests/fuzz/Copy.h"
#include "tests/fuzz/Dice.h"
#include "tests/fuzz/Settings.h"
#include "tools/sheet/Modes.h"
#include "tools/sheet/Play.h"

namespace {

using engine::Point;

// What a copy has done last, and what was wrong at its end.
struct Diary {
    uint32_t count = 0;
    char deeds[30][60] = {};
    char fault[200] = {};

    void note(const std::string& deed) {
        auto& next = deeds[count++ % std::size(deeds)];
        std::snprintf(next, sizeof next, "%s", deed.c_str());
    }
    std::string latest() const {
        std::string all;
        for (uint32_t i = count - std::min<uint32_t>(count, std::size(deeds)); i < count; ++i)
            all += std::string("\n    ") + deeds[i % std::size(deeds)];
        return all;
    }
};

// The player's fingers, and what else he does with his phone.
class Hands {
public:
    Hands(SampleServer& server, uint32_t seed, Diary& diary)
        : m_server(server), m_dice(seed), m_diary(diary) {}

    void act() {  // in each frame
        for (size_t id = 0; id < m_fingers.size(); ++id) move(id);
        useKeys();
        usePhone();
    }
    void rest() {
        for (size_t id = 0; id < m_fingers.size(); ++id) lift(id);
    }

private:
    struct Finger {
        std::vector<Point> way;  // where it is in this frame and in the next ones
        size_t next = 0;
    };

    void touch(int phase, size_t id, Point at) const {
        engine::hostTouch(phase, int(id), at.x, engine::Director::winSize().height - at.y);
    }
    void lift(size_t id) {
        Finger& finger = m_fingers[id];
        if (finger.way.empty()) return;
        m_last = finger.way.back();
        touch(m_dice(25) ? engine::TouchDispatcher::Up : engine::TouchDispatcher::Cancelled, id, m_last);
        finger = {};
    }
    void move(size_t id) {
        Finger& finger = m_fingers[id];
        constexpr size_t pauses[] = {8, 60, 300};  // frames until the finger comes down again, on average
        if (finger.way.empty() && !m_dice(pauses[id])) begin(finger, id);
        if (finger.next == finger.way.size()) return lift(id);
        const auto phase = finger.next ? engine::TouchDispatcher::Moved : engine::TouchDispatcher::Down;
        touch(phase, id, finger.way[finger.next++]);
    }
    void begin(Finger& finger, size_t id) {
        const Point from = target(), to = m_dice(3) ? from : target();
        const size_t rests = m_dice(8) ? 1 + m_dice(4) : 40, steps = from == to ? 0 : 1 + m_dice(12);
        finger.way.assign(rests, from);
        for (size_t i = 1; i <= steps; ++i)
            finger.way.push_back(from + (to - from) * (float(i) / float(steps)));
        m_diary.note("finger " + std::to_string(id) + " at " + textOf(from) + " to " + textOf(to) + " in " +
                     std::to_string(finger.way.size()) + " frames");
    }
    static std::string textOf(Point at) {
        return std::to_string(int(at.x)) + "," + std::to_string(int(at.y));
    }

    // Returns the last place again, a control, a figure on the map, or any other point of the window.
    Point target() {
        const engine::Size window = engine::Director::winSize();
        std::vector<Point> places{
            {float(m_dice(size_t(window.width))), float(m_dice(size_t(window.height)))}};
        const auto add = [&](Point at) {
            if (engine::Rect({}, window).contains(at)) places.push_back(at);
        };
        const size_t kind = m_dice(8);
        if (kind < 2) return m_last;
        if (kind < 5)
            engine::askInTouchOrder([&](engine::Node& node, bool) {
                if (auto* control = dynamic_cast<D_Control*>(&node)) add(middleOf(control));
                return false;
            });
        else if (NormalMap* map = SceneManager::GetInstance()->GetCurMap(); map && kind < 7)
            map->ForeachNode([&](INode* node) {
                if (!node->hidden) add(map->MapPointToScenePoint(node->getPosition()));
            });
        return places[m_dice(places.size())];
    }

    void useKeys() {
        // He rarely leaves the game.
        const bool isAsked = Screens::isShown("ExitFrame");
        if (!m_dice(isAsked ? 5 : 150)) {
            m_diary.note("back key");
            engine::hostKey(engine::KeyDispatcher::Back);
        }
        static constexpr const char* texts[] = {"1", "999999999999", "-1", "%s", "Mother Crumb", "Ä漢🙂"};
        if (engine::TextInput::attached() && !m_dice(20)) engine::hostText(texts[m_dice(std::size(texts))]);
    }

    void usePhone() {
        if (!m_dice(900)) {
            constexpr double times[] = {0, 5'000, 40'000, 100'000, 3'600'000};  // milliseconds
            const double time = times[m_dice(std::size(times))];
            m_diary.note("sleeps for " + std::to_string(int(time)) + " ms");
            engine::hostPause();
            engine::hostSleep(time);
            engine::hostResume();
        }
        if (!m_dice(900)) {
            m_diary.note("connection lost");
            m_server.hangUp();
        }
    }

    SampleServer& m_server;
    Dice m_dice;
    Diary& m_diary;
    std::array<Finger, 3> m_fingers;
    Point m_last;  // where a finger was lifted last
};

struct RestlessPlayer : CopiedGame {
    // --- In a copy

    // Returns what is wrong in the town; empty: nothing.
    std::string faultAtHome() {
        if (!modes::goHome()) {
            std::string shown = "no way home from state " + std::to_string(game->GetState());
            for (const std::string& name : Screens::names())
                if (Screens::isShown(name)) shown += ' ' + name;
            return shown;
        }
        ::frames(5 * FramesASecond);  // until the servers have checked moved houses
        const auto darkens = [](BaseFrame* screen) { return screen->IsShow() && screen->darkensOthers(); };
        const auto shown = FrameManager::Instance()->GetShownFrames();
        if (ShadeFrame::Instance()->IsShow() && std::ranges::none_of(shown, darkens))
            return "is dark without a window";
        if (FrameManager::Instance()->isWindowClosing()) return "still closes a window";
        SelfScene* town = SceneManager::GetInstance()->GetSelfScene();
        town->map()->MoveNodeCancel();
        sample::Account& account = *server.world.find(player->GetUserId());
        const auto& purse = account.get<sample::Purse>();
        if (player->GetMoney() != purse.amounts[sample::Coins]) return "shows wrong coins";
        if (player->GetCrystal() != purse.amounts[sample::Dew]) return "shows wrong dew";
        if (player->GetCredit() != purse.amounts[sample::Sparks]) return "shows wrong sparks";
        const auto& houses = account.get<sample::Town>().buildings;
        if (houses.size() != player->GetBuildingList().size()) return "shows too few or too many houses";
        for (const sample::Building& house : houses) {
            const Building* shown = player->GetBuilding(house.id);
            const INode* node = shown ? shown->GetNode() : nullptr;
            if (!node || node->column != house.x || node->row != house.y)
                return "house " + std::to_string(house.id) + " isn't in its place";
            if (std::ranges::any_of(houses, [&](auto& other) { return sample::overlaps(house, other); }))
                return "house " + std::to_string(house.id) + " overlaps another one";
        }
        return {};
    }

    void playOn(uint32_t seed, Diary& diary) {
        constexpr int life = 1'200;  // frames
        Hands hands(server, seed, diary);
        for (int i = 0; i < life; ++i) {
            hands.act();
            constexpr bool drawn = true;  // controls get taps where they were drawn last
            ::frames(1, drawn);
            if (engine::Director::isEnded()) return;  // he has left the game
        }
        hands.rest();
        std::snprintf(diary.fault, sizeof diary.fault, "%s", faultAtHome().c_str());
    }

    // --- In the parent process

    void tryFromHere(const char* mode) {
        const auto rounds = uint32_t(setting("FUZZ_ROUNDS", 60));
        for (uint32_t seed = firstSeed(); seed < firstSeed() + rounds; ++seed) {
            const auto diary = std::make_shared<Shared<Diary>>();
            waiting.push_back({[=, this] { playOn(seed, **diary); },
                               [=](int status) {
                                   EXPECT_TRUE(!status && !(*diary)->fault[0])
                                       << "FUZZ_SEED=" << seed << " FUZZ_ROUNDS=1 FUZZ_MODE='" << mode
                                       << "' ends with status " << status << ' ' << (*diary)->fault
                                       << " after" << (*diary)->latest();
                               }});
        }
        constexpr size_t atOnce = 4;
        playWaiting(atOnce);
    }
};

TEST_F(RestlessPlayer, neither_crashes_the_game_nor_gets_lost) {
    takeAllTime();
    const char* only = std::getenv("FUZZ_MODE");
    if (!only) only = "layout editor";
    RemoteControl::keepQuiet();
    modes::goHome();
    modes::prepare();
    tryFromHere("town");
    for (const Mode& mode : modes::all()) {
        if (mode.evening || !isMeant(mode.name, only)) continue;
        for (const Mode::Step& step : mode.way) {
            ::frames(FramesASecond);  // a quicker tap would count as the second half of a double tap
            EXPECT_TRUE(::until(step, modes::Patience)) << mode.name;
        }
        EXPECT_TRUE(::until([&] { return modes::hasReached(mode.state); }, modes::Patience)) << mode.name;
        tryFromHere(mode.name);
        EXPECT_TRUE(modes::goHome()) << mode.name;
    }
}

}  // namespace
