#include "tools/sheet/Walk.h"

#include <malloc.h>

#include <cstdio>
#include <fstream>

#include "Classes/Logic/GameLogic.h"
#include "Classes/Platform/RemoteControl.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Base/FrameManager.h"
#include "engine/base/FormatText.h"
#include "engine/base/Thumb.h"
#include "engine/render/Texture.h"
#include "tools/sheet/FirstView.h"
#include "tools/sheet/Modes.h"
#include "tools/sheet/Play.h"
#include "tools/sheet/Sheet.h"

using namespace engine;

namespace {

// Whether a part of the window isn't drawn. Such a part is black, while no picture of the game is quite black
// over so many pixels.
bool hasHole(const Image& picture) {
    const Image* small = shrunk(picture, 40);
    for (int i = 0; i < small->getWidth() * small->getHeight(); ++i)
        if (const uint8_t* c = small->pixels() + 3 * i; !c[0] && !c[1] && !c[2]) return true;
    return false;
}

class Walk {
public:
    Walk(std::string folder, std::string only, bool evening)
        : m_folder(std::move(folder)), m_only(std::move(only)), m_evening(evening), m_sheet(m_folder) {}

    int go() {
        const std::string log = m_folder + "/log.txt";
        std::fflush(stderr);
        if (!std::freopen(log.c_str(), "w", stderr)) say("can't write " + log);
        RemoteControl::keepQuiet();  // no guides, since they would lose their targets
        home();
        modes::prepare();
        size_t before = 0;
        for (int round = 1; round <= 2; ++round) {
            for (const Mode& mode : modes::all())
                if (mode.evening == m_evening && isMeant(mode.name, m_only)) visit(mode, round == 1);
            TextureCache::removeUnused();
            const size_t now = memory();
            std::printf("round %d: %zu KB\n", round, now >> 10);
            if (round > 1 && now > before + before / 10) say("another round takes more memory");
            before = now;
        }
        m_sheet.finish();
        std::fflush(stderr);
        std::ifstream lines(log);
        for (std::string line; std::getline(lines, line);) say("log: " + line);
        return m_faults;
    }

    int lookAtFirstViews() {
        m_looks = true;
        RemoteControl::keepQuiet();
        home();
        modes::prepare();
        for (const Mode& mode : modes::all()) {
            const GameStateInfo& state = gameState(mode.state);
            const bool onBase = state.stage == SceneKind::Battle || state.stage == SceneKind::HeroBattle;
            if (mode.evening || state.battle == BattleKind::None || !onBase || !isMeant(mode.name, m_only))
                continue;
            // In a defence the attackers come from another side each time.
            for (int time = 0; time < (state.playerDefends ? 3 : 1); ++time) visit(mode, true);
        }
        m_sheet.finish();
        return m_faults;
    }

private:
    static size_t memory() {
        malloc_trim(0);
        const auto info = mallinfo2();
        return info.uordblks + info.hblkhd;
    }

    void visit(const Mode& mode, bool isFirst) {
        m_name = mode.name;
        // So that the player isn't logged out as inactive, since `press` doesn't touch the window.
        Stage::Instance()->touchBegan(nullptr);
        constexpr int betweenTaps = int(30 * DoubleTap) + 2;
        for (size_t i = 0; i < mode.way.size(); ++i) {
            frames(betweenTaps);
            if (!until(mode.way[i], modes::Patience, modes::Pause)) {
                say(formatText("step %d of the way can't be taken", int(i) + 1));
                look("way");
                return home();
            }
        }
        if (!until([&] { return modes::hasReached(mode.state); }, modes::Patience, modes::Pause)) {
            say(formatText("leads to state %d instead of %d", GameLogic::Instance()->GetState(), mode.state));
            look("way");
            return home();
        }
        if (m_looks) {
            until([] { return !Screens::isShown("InterludeFrame"); });
            fight(120);  // until all units have landed, and the battle's name has disappeared
            look(std::to_string(++m_visits[mode.name]));
            // The camera follows once a second, so that a button can cover a walking hero for a moment.
            if (!hiddenFighters().empty()) fight(60);
            for (const std::string& fault : hiddenFighters()) say(fault);
            return home();
        }
        until([] { return modes::deploy(), modes::hasBegun(); }, modes::Patience, modes::Pause);
        for (int second = 0; second < mode.seconds; ++second) {
            modes::deploy();
            fight(30);
            if (isFirst && second == mode.seconds / 2) look("");
        }
        home();
    }

    void home() {
        if (modes::goHome()) return;
        say(formatText("no way leads home from state %d", GameLogic::Instance()->GetState()));
        look("stuck");
        FrameManager::Instance()->CloseAllFrame();
        GameLogic::Instance()->SetGameState(StateMainCity);
    }

    void look(const std::string& what) {
        frames(1, true);
        Image* picture = hostPicture();
        if (!picture) return;
        if (hasHole(*picture)) say("there is nothing on a part of the window");
        m_sheet.add(*picture);
        picture->savePng(m_folder + "/" + m_name + (what.empty() ? "" : " " + what) + ".png");
    }

    void say(const std::string& fault) {
        ++m_faults;
        std::printf("%s: %s\n", m_name.c_str(), fault.c_str());
    }

    std::string m_folder, m_only, m_name = "walk";
    bool m_evening, m_looks = false;
    std::map<std::string, int> m_visits;
    Sheet m_sheet;
    int m_faults = 0;
};

}  // namespace

int walkThroughModes(const std::string& folder, const std::string& only, bool evening) {
    return Walk(folder, only, evening).go();
}
int lookAtFirstViews(const std::string& folder, const std::string& only) {
    return Walk(folder, only, false).lookAtFirstViews();
}
