#include "tools/sheet/Tour.h"

#include <algorithm>
#include <cstdio>
#include <fstream>

#include "Classes/Data/HouseKinds.h"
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
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Guide/IGuideFrame.h"
#include "Classes/UI/Guide/PlayerGuide.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "engine/base/FormatText.h"
#include "engine/base/Random.h"
#include "engine/base/Time.h"
#include "engine/scene/Director.h"
#include "tools/sheet/Description.h"
#include "tools/sheet/Play.h"
#include "tools/sheet/Samples.h"
#include "tools/sheet/ScreenCheck.h"

using namespace engine;

namespace {

int state() { return GameLogic::Instance()->GetState(); }
bool inTitle() { return state() == StateLogin; }

// Runs frames with pauses in which the server can answer.
void answered(int count) {
    for (int i = 0; i < count; ++i) {
        frames(1);
        usleep(4'000);
    }
}

// Waits until the server has answered all requests. It handles them in order, so that the answer to a
// keep-alive message comes last. This is done twice, as answers can lead to new requests.
void allAnswered() {
    bool hasCome = false;
    const auto others = Messages::g_beforeHandler;
    Messages::g_beforeHandler = [&](const Message& message) {
        if (others) others(message);
        hasCome |= message.id() == numberOf<MSG_RESP_ACTIVE>;
    };
    for (int i = 0; i < 2 && !inTitle(); ++i) {
        hasCome = false;
        RequestActive();
        until([&] { return hasCome || inTitle(); }, 10'000, 1'000);
    }
    Messages::g_beforeHandler = others;
}

void tap(D_Control* control) {
    const Size size = control->getContentSize();
    const Point at = control->toWorld({size.width / 2, size.height / 2});
    for (int phase : {TouchDispatcher::Down, TouchDispatcher::Up}) {
        hostTouch(phase, 0, at.x, Director::winSize().height - at.y);
        frames(1);
    }
}

// Returns to the town if the last screen has left it. If the next screen is on the same map, the map stays
// open.
void leavePlace(const std::string& next) {
    const bool isAway = state() != StateMainCity;
    if (isAway && !next.starts_with("ST") && !next.starts_with("SandTable")) GetPuzzlePlayer()->ReturnHome();
    if (isAway && !next.starts_with("UNC")) UnchartedPlayer::Instance()->ReturnHome();
    // A guild's defence leads back to the guild's domain, and only from there to the town.
    if (state() == StateGuildDefend) GameStateMgr::Instance()->PopGameState(StateGuildDefend);
    if (isAway && !next.starts_with("CD_")) GetConsortiaPlayer()->ReturnHome();
    // Leaves a coop battle, which would go on with its next round.
    if (state() == StateCoopRoom) CoopBattle::Instance()->leave();
    // Leaves battles. After a team's defence, no room of another team would open otherwise.
    for (int fight :
         {StateChampionship, StateChampionshipLineup, StateRaid, StateCoopRoom, StateTeamDefendBattle})
        if (state() == fight) GameLogic::Instance()->SetGameState(StateMainCity);
    if (state() == StateTeamDefendTabs) GameStateMgr::Instance()->PopGameState(StateTeamDefendTabs);
}

// --- Guides

IGuideFrame* whoSpeaks() {
    for (int guide = 0; guide < int(Guide::Count); ++guide)
        if (Screens::isShown(Guides::screenName(Guide(guide)))) return Guides::get(Guide(guide));
    return nullptr;
}

// Players have some minutes of rest between two guides. They pass in small steps, as the connection would be
// lost if they passed at once.
void waitInTown() {
    constexpr int reading = 40;
    while (StepManager::Instance()->isResting()) {
        Time::step(25'000);
        answered(3);
    }
    guide::press(guide::placingButton())();
    while (BaseFrame* window = FrameManager::Instance()->GetCurPopFrame()) window->Close(false);
    if (state() == StateSandTable) GetPuzzlePlayer()->ReturnHome();
    if (state() != StateMainCity) GameLogic::Instance()->SetGameState(StateMainCity);
    frames(reading);
}

// Opens a screen that has a guide of its own.
void openScreenThatExplains(const std::string& name) {
    const Building* house = GetMainPlayer()->GetBuildingByBaseId(Houses::SlingerTower);
    if (name == "HeroFrame::ShowHeroPosy")
        HeroFrame::Instance()->ShowHeroPosy();
    else
        Screens::show(name, {.building = house ? house->GetID() : 0});
    frames(2);
}

}  // namespace

Tour::Tour(const std::string& folder, std::string only, std::string like)
    : m_folder(folder), m_only(std::move(only)), m_sheet(folder), m_likeness(std::move(like)) {
    m_caption = Label::create("", "Arial", Director::winSize().height / 16);
    m_caption->setAnchor({0, 0});
    m_caption->setColor({255, 216, 115});
    Director::scene()->addChild(m_caption, 100'000);
}

// --- Every screen

void Tour::rehearse() {
    m_rehearses = true;
    visit();
    FrameManager::Instance()->CloseAllFrame();
    m_rehearses = false;
}

void Tour::measure() {
    Thumbs thumbs;
    m_thumbs = &thumbs;
    visit();
    thumbs.report();
}

int Tour::visit() {
    m_number = 0;
    g_missingControl = [this](const D_Canvas* canvas, const std::string& path) {
        if (!m_rehearses) say("the layout lacks " + canvas->GetName() + "." + path);
    };
    // Guides are visited last, since they take all touches from then on.
    auto names = Screens::names();
    std::ranges::stable_partition(names, [](const std::string& name) { return !name.starts_with("Guide"); });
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

void Tour::visit(BaseFrame* screen) {
    FrameManager::Instance()->CloseAllFrame();
    if (inTitle()) signIn();
    MsgInfoFrame::Instance()->ShowMsg("");  // clears the message of the last screen
    leavePlace(m_name);
    frames(8);
    if (m_name.starts_with("Guide")) Screens::show("GameFrame");  // most guides point at its buttons
    resetRandom();
    const auto sample = samples().find(m_name);
    sample == samples().end() ? screen->Show() : sample->second();
    if (!screen->IsShow()) screen->BaseFrame::Show();  // even if it has nothing to show
    look(screen);
    showTabs(screen);
    showPages(screen);
    if (auto* guide = dynamic_cast<IGuideFrame*>(screen)) guide->Pause();
    screen->BaseFrame::Close();  // also those that stay when all others close
}

void Tour::showTabs(BaseFrame* screen) {
    for (int i = 1; screen->IsShow(); ++i) {
        D_Control* tab = screen->layout()->GetControl("CanvasTab_" + std::to_string(i));
        if (!tab) break;
        if (i == 1 || !tab->IsVisibleEx() || !tab->IsTouchEnable()) continue;
        m_name = screenName() + " " + std::to_string(i);
        tap(tab);
        look(screen);
    }
}

void Tour::showPages(BaseFrame* screen) {
    const auto [first, last] = pages().equal_range(screenName());
    for (auto page = first; page != last; ++page) {
        page->second.open();
        m_name = page->first + " " + page->second.name;
        look(screen);
    }
}

// Logs in again after a screen that has left the game, such as the title screen of some editions.
void Tour::signIn() {
    LoginAgain();
    if (!until([] { return state() == StateMainCity; }))
        say("nobody comes back to the town from the screen before");
    frames(60);
}

void Tour::look(BaseFrame* screen) {
    if (m_rehearses) return frames(3);
    m_caption->setText(m_name);
    allAnswered();
    answered(12);  // until windows have stopped moving
    frames(1, true);
    if (m_thumbs) {
        if (screen->layout()) m_thumbs->measure(screenName(), screen->layout()->GetRoot());
        return;
    }
    if (screen->layout()) {
        std::vector<std::string> faults = faultsOf(screen->layout()->GetRoot());
        if (!faults.empty()) {  // a number may just have been enlarged by an animation
            answered(60);
            frames(1, true);
            faults = faultsOf(screen->layout()->GetRoot());
        }
        for (const std::string& fault : faults) say(fault);
        std::ofstream(m_folder + "/" + m_name + ".txt") << describe(*screen->layout()->GetRoot());
    }
    if (Image* picture = hostPicture()) {
        m_sheet.add(*picture);
        m_likeness.compare(m_name, *picture);
        picture->savePng(m_folder + "/" + m_name + ".png");
    }
}

void Tour::say(const std::string& fault) {
    ++m_faults;
    std::printf("%s: %s\n", m_name.c_str(), fault.c_str());
}

// --- Every guide

int Tour::follow(int guides) {
    constexpr int patience = 30;
    constexpr uint32_t noon = 43'200;  // the Contest Green is closed at night
    GetMainPlayer()->SetServerTime(noon, noon);
    // Screens with guides of their own. They are opened when no other guide is left, the last one first.
    std::vector<const char*> screens{"HeroClipFrame", "HeroFrame::ShowHeroPosy", "HeroFrame",    "HeroFrame",
                                     "HeroFrame",     "HeroTowerFrame",          "TrainingFrame"};
    SeenSteps seen;
    for (int idle = 0; idle < patience || !screens.empty();) {
        if (IGuideFrame* guide = whoSpeaks()) {
            idle = 0;
            listen(*guide, seen);
            continue;
        }
        ++idle;
        waitInTown();
        if (idle < patience || screens.empty()) continue;
        idle = patience - 2;
        openScreenThatExplains(screens.back());
        screens.pop_back();
    }
    m_sheet.finish();
    countSteps(seen);
    if (int(seen.size()) < guides) {
        m_name = "guides";
        say(formatText("%d of them have never begun", guides - int(seen.size())));
    }
    return m_faults;
}

void Tour::listen(IGuideFrame& guide, SeenSteps& seen) {
    constexpr int reading = 40;
    // Some steps end by themselves once the server has answered.
    for (int step = -1; guide.IsShow() && step != guide.step();) {
        step = guide.step();
        answered(reading);
    }
    if (!guide.IsShow()) return;
    // The step about a hatched egg is shown only to players who have waited for the egg.
    const auto breeds = [] { return Player_Pet::Instance()->GetHatchSlotStatus(0) == HatchBreeding; };
    if (breeds()) until([&] { return !breeds(); }, 1'000);
    m_name = formatText("%s %02d", Guides::screenName(guide.guide()), guide.step());
    seen[&guide].insert(guide.step() - 1);
    if (isMeant(m_name, m_only)) look(&guide);
    tapWhereGuided();
}

// Reports the steps that should have shown something, but weren't seen.
void Tour::countSteps(const SeenSteps& seen) {
    int all = 0, missing = 0;
    for (const auto& [guide, steps] : seen)
        for (int i = 0; i < int(guide->steps().size()); ++i) {
            const GuideStep& step = guide->steps()[size_t(i)];
            if (!step.text && !step.target && !step.spot) continue;
            // This step is only for players who don't wait for their egg.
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
