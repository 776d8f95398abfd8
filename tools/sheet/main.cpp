// Opens every screen with the sample account: tools/screens. Writes pictures of them all, and says what is
// wrong with them that a machine can see.
#include <cstdio>
#include <filesystem>
#include <map>
#include <set>

#include "Classes/Logic/Coop/CoopBattle.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/Uncharted/UnchartedPlayer.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Platform/Game.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Guide/IGuideFrame.h"
#include "Classes/UI/Guide/PlayerGuide.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"
#include "engine/base/Time.h"
#include "engine/files/Files.h"
#include "engine/scene/Director.h"
#include "engine/text/Label.h"
#include "host/Desktop.h"
#include "host/JavaSide.h"
#include "host/SampleServers.h"
#include "tests/support/Moment.h"
#include "tools/sheet/Likeness.h"
#include "tools/sheet/Play.h"
#include "tools/sheet/Samples.h"
#include "tools/sheet/ScreenCheck.h"
#include "tools/sheet/Sheet.h"
#include "tools/sheet/StandIn.h"
#include "tools/sheet/Walk.h"

namespace fs = std::filesystem;
using namespace engine;

namespace {

int fail(const std::string& problem) {
    std::fprintf(stderr, "tools/screens: %s\n", problem.c_str());
    return 2;
}

bool inTown() { return GameLogic::Instance()->GetState() == StateMainCity; }
bool inTitle() { return GameLogic::Instance()->GetState() == StateLogin; }

class Tour {
public:
    Tour(std::string folder, std::string only, std::string like)
        : m_folder(folder), m_only(std::move(only)), m_sheet(folder), m_likeness(std::move(like)) {
        m_caption = Label::create("", "Arial", Director::winSize().height / 16);
        m_caption->setAnchor({0, 0});
        m_caption->setColor({255, 216, 115});
        Director::scene()->addChild(m_caption, 100'000);
    }

    // Every so many of them only, from the given one on.
    void visitPart(int part, int parts) { m_part = part % parts, m_parts = parts; }

    // Opens everything, so that it has been there when the language changes.
    void rehearse() {
        m_rehearses = true;
        visit();
        FrameManager::Instance()->CloseAllFrame();
        m_rehearses = false;
    }

    // The number of faults.
    int visit() {
        m_number = 0;
        g_missingControl = [this](const D_Canvas* canvas, const std::string& path) {
            if (!m_rehearses) say("the layout lacks " + canvas->GetName() + "." + path);
        };
        // Guides last: from then on all touches are theirs.
        auto names = Screens::names();
        std::ranges::stable_partition(names,
                                      [](const std::string& name) { return !name.starts_with("Guide"); });
        for (const std::string& name : names) {
            if (!isMeant(name, m_only)) continue;
            if (m_number++ % m_parts != m_part) continue;
            m_name = name;
            if (BaseFrame* screen = Screens::get(name)) visit(screen);
        }
        g_missingControl = {};
        if (m_rehearses) return 0;
        m_sheet.finish();
        return m_faults + m_likeness.report();
    }

    // Every step of every guide, by touches where the hand points. So many have something to say in this town.
    int follow(int guides) {
        constexpr int reading = 40, patience = 30;
        constexpr uint32_t noon = 43'200;  // the Contest Green is closed at night
        GetMainPlayer()->SetServerTime(noon, noon);
        // Some screens explain themselves when they open: the last ones, when nobody else has anything to
        // say.
        std::vector<const char*> screens{
            "HeroClipFrame", "HeroFrame::ShowHeroPosy", "HeroFrame",    "HeroFrame",
            "HeroFrame",     "HeroTowerFrame",          "TrainingFrame"};
        SeenSteps seen;
        for (int idle = 0; idle < patience || !screens.empty();) {
            int number = 0;
            while (number < int(Guide::Count) && !Screens::isShown(Guides::screenName(Guide(number))))
                ++number;
            IGuideFrame* guide = number < int(Guide::Count) ? Guides::get(Guide(number)) : nullptr;
            if (!guide) {
                ++idle;
                // Whoever plays has some minutes to himself between two guides. The line wouldn't live through them at once.
                while (StepManager::Instance()->isResting()) {
                    engine::Time::step(25'000);
                    answered(3);
                }
                guide::press(guide::placingButton())();
                while (BaseFrame* window = FrameManager::Instance()->GetCurPopFrame()) window->Close(false);
                if (GameLogic::Instance()->GetState() == StateSandTable) GetPuzzlePlayer()->ReturnHome();
                if (GameLogic::Instance()->GetState() != StateMainCity)
                    GameLogic::Instance()->SetGameState(StateMainCity);
                frames(reading);
                if (idle < patience || screens.empty()) continue;
                idle = patience - 2;
                constexpr uint16_t tower = 8;
                const Building* house = GetMainPlayer()->GetBuildingByBaseId(tower);
                if (screens.back() == std::string("HeroFrame::ShowHeroPosy"))
                    HeroFrame::Instance()->ShowHeroPosy();
                else
                    Screens::show(screens.back(), {.building = house ? house->GetID() : 0});
                screens.pop_back();
                frames(2);
                continue;
            }
            idle = 0;
            // Some go on by themselves once the server has answered.
            for (int step = -1; guide->IsShow() && step != guide->step();) {
                step = guide->step();
                answered(reading);
            }
            if (!guide->IsShow()) continue;
            // What is said about an egg that is ready is only said to whoever has waited for it.
            const auto breeds = [] { return Player_Pet::Instance()->GetHatchSlotStatus(0) == HatchBreeding; };
            if (breeds()) until([&] { return !breeds(); }, 1'000);
            m_name = formatText("%s %02d", Guides::screenName(Guide(number)), guide->step());
            seen[guide].insert(guide->step() - 1);
            if (isMeant(m_name, m_only)) look(guide);
            tapWhereGuided();
        }
        m_sheet.finish();
        countSteps(seen);
        if (int(seen.size()) < guides) {
            m_name = "guides";
            say(formatText("%d of them have never begun", guides - int(seen.size())));
        }
        return m_faults;
    }

private:
    // Frames between which the servers can answer.
    static void answered(int count) {
        for (int i = 0; i < count; ++i) {
            frames(1);
            usleep(4'000);
        }
    }

    // Until the server has said all it has to say, and once more for what was asked upon it: it takes one thing after
    // the other, so its answer to a sign of life comes last.
    static void allAnswered() {
        bool hasCome = false;
        const auto others = Messages::g_overhears;
        Messages::g_overhears = [&](const Message& message) {
            if (others) others(message);
            hasCome |= message.id() == numberOf<MSG_RESP_ACTIVE>;
        };
        for (int i = 0; i < 2 && !inTitle(); ++i) {
            hasCome = false;
            RequestActive();
            until([&] { return hasCome || inTitle(); }, 10'000, 1'000);
        }
        Messages::g_overhears = others;
    }

    using SeenSteps = std::map<IGuideFrame*, std::set<int>>;

    // Every step that shows something must have been seen.
    void countSteps(const SeenSteps& seen) {
        int all = 0, missing = 0;
        for (const auto& [guide, steps] : seen)
            for (int i = 0; i < int(guide->steps().size()); ++i) {
                const GuideStep& step = guide->steps()[size_t(i)];
                if (!step.text && !step.target && !step.spot) continue;
                // Who doesn't wait for his egg is shown the way out instead.
                constexpr int readyEgg = 11, wayOut = 13;
                if (guide->guide() == Guide::PetEgg && i == wayOut && steps.contains(readyEgg)) continue;
                ++all;
                if (steps.contains(i)) continue;
                ++missing;
                m_name = Guides::screenName(guide->guide());
                say(formatText("step %d has never been seen", i));
            }
        std::printf("%d of %d steps of %d guides seen\n", all - missing, all, int(seen.size()));
    }

    void visit(BaseFrame* screen) {
        FrameManager::Instance()->CloseAllFrame();
        if (inTitle()) signIn();
        MsgInfoFrame::Instance()->ShowMsg("");  // what the last one has said
        const auto sample = samples().find(m_name);
        const bool isAway = GameLogic::Instance()->GetState() != StateMainCity;
        if (isAway && !m_name.starts_with("ST") && !m_name.starts_with("SandTable"))
            GetPuzzlePlayer()->ReturnHome();
        if (isAway && !m_name.starts_with("UNC")) UnchartedPlayer::Instance()->ReturnHome();
        // From a night on the club's hill the way home leads over the hill.
        if (GameLogic::Instance()->GetState() == StateGuildDefend)
            GameStateMgr::Instance()->PopGameState(StateGuildDefend);
        if (isAway && !m_name.starts_with("CD_")) GetConsortiaPlayer()->ReturnHome();
        // The fight of two would go on with its next round.
        if (GameLogic::Instance()->GetState() == StateCoopRoom) CoopBattle::Instance()->leave();
        // After a team's defence no other team's room would open.
        if (const int state = GameLogic::Instance()->GetState();
            state == StateChampionship || state == StateChampionshipLineup || state == StateRaid ||
            state == StateCoopRoom || state == StateTeamDefendBattle)
            GameLogic::Instance()->SetGameState(StateMainCity);
        if (GameLogic::Instance()->GetState() == StateTeamDefendTabs)
            GameStateMgr::Instance()->PopGameState(StateTeamDefendTabs);
        frames(8);
        if (m_name.starts_with("Guide")) Screens::show("GameFrame");  // most of them point at its buttons
        sample == samples().end() ? screen->Show() : sample->second();
        if (!screen->IsShow()) screen->BaseFrame::Show();  // without its subject
        look(screen);
        // One picture for each of its tabs.
        for (int i = 1; screen->IsShow(); ++i) {
            D_Control* tab = screen->layout()->GetControl("CanvasTab_" + std::to_string(i));
            if (!tab) break;
            if (i == 1 || !tab->IsVisibleEx() || !tab->IsTouchEnable()) continue;
            m_name = m_name.substr(0, m_name.find(' ')) + " " + std::to_string(i);
            tap(tab);
            look(screen);
        }
        const auto [first, last] = pages().equal_range(m_name.substr(0, m_name.find(' ')));
        for (auto page = first; page != last; ++page) {
            page->second.open();
            m_name = page->first + " " + page->second.name;
            look(screen);
        }
        if (auto* guide = dynamic_cast<IGuideFrame*>(screen)) guide->Pause();
        screen->BaseFrame::Close();  // also those that stay when all others close
    }

    // The title of some editions leads to the login.
    void signIn() {
        LoginAgain();
        if (!until(inTown)) say("nobody comes back to the town from the screen before");
        frames(60);
    }

    static void tap(D_Control* control) {
        const Size size = control->getContentSize();
        const Point at = control->toWorld({size.width / 2, size.height / 2});
        for (int phase : {0, 2}) {
            hostTouch(phase, 0, at.x, Director::winSize().height - at.y);
            frames(1);
        }
    }

    void look(BaseFrame* screen) {
        if (m_rehearses) return frames(3);
        m_caption->setText(m_name);
        allAnswered();
        answered(12);  // windows come to rest
        frames(1, true);
        if (screen->layout())
            for (const std::string& fault : faultsOf(screen->layout()->GetRoot())) say(fault);
        if (Image* picture = hostPicture()) {
            m_sheet.add(*picture);
            m_likeness.compare(m_name, *picture);
            picture->savePng(m_folder + "/" + m_name + ".png");
        }
    }

    void say(const std::string& fault) {
        ++m_faults;
        std::printf("%s: %s\n", m_name.c_str(), fault.c_str());
    }

    std::string m_folder, m_only, m_name;
    Sheet m_sheet;
    Likeness m_likeness;
    Label* m_caption;
    int m_faults = 0;
    int m_part = 0, m_parts = 1, m_number = 0;
    bool m_rehearses = false;
};

}  // namespace

int main(int argc, char** argv) {
    std::setvbuf(stdout, nullptr, _IOLBF,
                 0);  // a screen that crashes shall not take the others' faults along
    Options options;
    options.headless = true;
    options.width = 1280, options.height = 720;
    int cutout = 0, language = 0, former = 0, part = 0, parts = 1;
    bool standIn = false;  // for the translator's texts
    std::string folder, only, like;
    std::string guides;  // whose
    bool walks = false, evening = false, first = false;
    for (int i = 1; i < argc; ++i) {
        const std::string argument = argv[i];
        if (argument.starts_with("--cutout="))
            cutout = std::atoi(argument.c_str() + 9);
        else if (argument.starts_with("--size="))
            std::sscanf(argument.c_str() + 7, "%dx%d", &options.width, &options.height);
        else if (argument.starts_with("--language="))
            language = std::atoi(argument.c_str() + 11);
        else if (argument.starts_with("--before="))
            former = std::atoi(argument.c_str() + 9);
        else if (argument.starts_with("--part="))
            std::sscanf(argument.c_str() + 7, "%d/%d", &part, &parts);
        else if (argument == "--stand-in")
            standIn = true;
        else if (argument.starts_with("--like="))
            like = fs::absolute(argument.substr(7));
        else if (argument.starts_with("--only="))
            only = argument.substr(7);
        else if (argument == "--guides" || argument == "--guides=later")
            guides = argument == "--guides" ? "--tour" : "--later";
        else if (argument == "--modes" || argument == "--modes=evening" || argument == "--modes=first")
            walks = true, evening = argument == "--modes=evening", first = argument == "--modes=first";
        else if (argument.starts_with("-"))
            return fail("unknown option " + argument);
        else
            folder = argument;
    }
    if (folder.empty() || options.width < 64 || options.height < 64)
        return fail(
            "[--size=1280x720] [--cutout=PIXELS] [--like=FOLDER] [--only=NAME] [--part=K/N] "
            "[--language=N [--stand-in | "
            "--before=M]] "
            "[--guides[=later] "
            "| --modes[=evening | =first]] "
            "FOLDER");

    constexpr int64_t tillEvening = 7 * 3'600;
    const int64_t moment = testMoment() + (evening ? tillEvening : 0);
    Time::setCalendar(moment);
    const fs::path bin = fs::read_symlink("/proc/self/exe").parent_path();
    const std::string data = fs::absolute(folder) / "data";
    if (!guides.empty()) fs::remove_all(data);  // who has been led through the town already isn't led again
    if (!makeFolder(data)) return fail("can't make the folder " + data);
    hostFolders((bin.parent_path() / "assets").string(), data);
    SampleServers servers;
    if (!servers.start(bin / "fogwick-server", (bin.parent_path() / "assets").string(), data + "/servers",
                       [&] {
                           std::vector<std::string> more{"--at", std::to_string(moment)};
                           if (!guides.empty()) more.push_back(guides);
                           if (!guides.empty() || walks) more.push_back("--quick");
                           return more;
                       }()))
        return fail("the sample servers don't start");
    addSearchPath(data + "/servers", true);
    JavaSide java(data + "/device");
    setJavaHost(&java);
    Desktop desktop(options);
    if (std::string problem = desktop.open(); !problem.empty()) return fail("no picture: " + problem);
    setHost(&desktop);
    g_Lang = uint8_t(former ? former : language);
    fs::remove_all(data + "/servers/font");  // an earlier stand-in
    hearPeople();
    if (guides.empty() && !walks)
        Trial::keepQuiet();  // a notice would lie behind whatever is open when it comes
    if (standIn && !writeStandIn(language, data + "/servers")) return fail("--stand-in wants a --language");
    hostInit(options.width, options.height, makeGame);
    java.reportStart();
    if (!until(inTown)) return fail("the game doesn't reach the town");
    frames(60);
    if (guides.empty()) StepManager::Instance()->Pause();  // the fair has been told of
    D_UI::Instance()->SetScreenOffset(std::max(cutout, 0), std::max(-cutout, 0));

    Tour tour(folder, only, like);
    tour.visitPart(part, std::max(parts, 1));
    if (former) {
        tour.rehearse();
        rememberTexts();
        GameLogic::Instance()->LangChange(language);
        if (!until(inTown)) return fail("the game doesn't come back to the town");
        frames(60);
    }

    const int faults = first            ? lookAtFirstViews(folder, only)
                       : walks          ? walkThroughModes(folder, only, evening)
                       : guides.empty() ? tour.visit()
                                        : tour.follow(guides == "--tour" ? 25 : 9);
    std::printf("%d faults; pictures in %s\n", faults, folder.c_str());
    std::fflush(stdout);
    _exit(faults ? 1 : 0);
}
