/*
 * Shows captions laid over a screen, a form about a new spell, and two notes about the main tasks.
 * The captions share one frame: Show stores the page, start makes only that page's canvas visible,
 * and a timer on m_clock finishes it. ShowFor lets a ScreenTarget open a note, reading its tab as
 * the page or its id as the spell. The notes about main tasks are lists of steps for IGuideFrame.
 */
#include "Classes/UI/Guide/GuideNotes.h"

#include <string>
#include <vector>

#include "Classes/Data/MagicTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Guide/PlayerGuide.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/actions/Actions.h"

using namespace engine;

// --- Captions over a screen

namespace {

enum : uint32_t {
    TextAllTasksDone = 31355,
    TextMayorsList = 37249,
    TextOneTaskAtATime = 40903,
    TextTaskPays = 40905,
    TextFinishAllTasks = 40906,
    TextStoryGives = 45256,
    TextInkHelps = 45257,
    TextCardsLetItGrow = 45266,
    TextPetFollowsHero = 45267,
    TextPowerDecidesRank = 45276,
    TextRankPaysOnce = 45277,
    TextPlaceToday = 45279,
    TextRivals = 45285,
    TextLastRaces = 45286
};

struct HelpPage {
    const char* canvas;
    std::vector<uint32_t> captions;
};
// In the order of `E_GuideFrameStaticHelp`.
const HelpPage helpPages[] = {{"CanvasNobility", {TextPowerDecidesRank, TextRankPaysOnce}},
                              {"CanvasFateUpgrade", {TextStoryGives, TextInkHelps}},
                              {"CanvasPet", {TextCardsLetItGrow, TextPetFollowsHero}},
                              {"CanvasRacing", {TextPlaceToday, TextRivals, TextLastRaces}},
                              {"CanvasRewardTask", {TextTaskPays, TextOneTaskAtATime, TextFinishAllTasks}}};
// Five pages require HelpRewardTask to be 4. This catches a page that was left out, but not two
// pages in the wrong order.
static_assert(std::size(helpPages) == HelpRewardTask + 1);
constexpr float HelpSeconds = 3;

}  // namespace

void GuideFrameStaticHelp::Show(E_GuideFrameStaticHelp page) {
    // Has to be set before the frame is shown, because start picks the canvas by it.
    m_page = page;
    BaseFrame::Show();  // without closing the screen that it explains
}

// Tabs outside 0 to 4 open nothing, so the value cast here is a valid index into helpPages.
void GuideFrameStaticHelp::ShowFor(const ScreenTarget& target) {
    const bool isPage = target.tab >= 0 && target.tab < int(std::size(helpPages));
    if (isPage) Show(E_GuideFrameStaticHelp(target.tab));
}

void GuideFrameStaticHelp::_initUI() {
    IGuideFrame::_initUI();
    // m_clock shows no time; it is the node that carries the timer begun in start.
    find(m_clock, "CanvasBkg");
}

void GuideFrameStaticHelp::_setText() {
    IGuideFrame::_setText();
    // Fills the captions of all pages at once, so start only has to switch canvases. Labels are
    // numbered from 1: the first caption of CanvasPet goes to CanvasPet.1.txt.
    for (const HelpPage& page : helpPages)
        for (size_t i = 0; i < page.captions.size(); ++i)
            if (auto* label =
                    optional<D_Label>(std::string(page.canvas) + "." + std::to_string(i + 1) + ".txt"))
                label->SetTextId(page.captions[i]);
}

void GuideFrameStaticHelp::start() {
    PlayerGuide::Instance()->showDimming();
    // The frame is reused, so the other pages are hidden too, or the one shown last time would
    // remain visible.
    for (const HelpPage& page : helpPages)
        if (D_Control* canvas = optional(page.canvas)) canvas->setVisible(&page == &helpPages[m_page]);
    m_clock->run(Sequence::create(
        {Delay::create(HelpSeconds), Call::create(bind(this, &GuideFrameStaticHelp::finish))}));
}

// Without this, closing early would leave the timer running, and its finish could cut the next
// page short. m_clock may still be null if _initUI hasn't run.
void GuideFrameStaticHelp::tidyUp() {
    if (m_clock) m_clock->stopActions();
}

// --- A new spell

void GuideFrameMagicUnLock::_initUI() {
    FormBase::_initUI();
    BaseFrame::onClick("CanvasMain.StepBtn", &GuideFrameMagicUnLock::onClick);
}

void GuideFrameMagicUnLock::_setText() {
    constexpr uint32_t textNewSpell = 990900;
    FormBase::_setText();
    SetTitle(GetTextInfo(textNewSpell));
    if (auto* label = optional<D_Label>("CanvasMain.StepBtn.Label")) label->SetTextId(Texts::GotIt);
}

void GuideFrameMagicUnLock::ShowFor(const ScreenTarget& target) { Show(target.id); }

void GuideFrameMagicUnLock::Show(int spell) {
    constexpr uint32_t textThrown = 34061, textKettle = 34062;
    const T_MagicInfo* row = magicTables().GetMagicInfo(uint16_t(spell));
    if (!row) return;
    // The title comes from the first level, which is read only if the spell has levels.
    const int name = row->Levels.empty() ? 0 : row->Levels[0].NameID;  // id of a text
    FormBase::Show();
    D_Canvas* content = nullptr;
    find(content, "CanvasMain.ContentCanvs");
    // The layout has pictures for these spells. The first two land where the player taps.
    const bool isThrown = spell == Firecracker || spell == HailOfPeas, isKettle = spell == RunawayKettle;
    // For RunawayKettle, ImgInfo_1 is hidden, ImgInfo_2 and ImgMagic_8 are shown, and the text is
    // 34062; for the two thrown spells it is the reverse, with 34061.
    if (isThrown || isKettle) {
        content->Find("ImgInfo_1")->setVisible(isThrown);
        content->Find("ImgInfo_2")->setVisible(isKettle);
        content->Find("ImgMagic_8")->setVisible(isKettle);
        content->Find<D_Label>("ContentLabel")->SetTextId(isKettle ? textKettle : textThrown);
    }
    content->Find<D_Label>("TitleLabel")->SetTextId(uint32_t(name));
    content->Find<D_Image>("ImgMagic")->SetImage(row->ImageIcon);
}

// --- The main tasks

GuideFrameMainTaskCompleted::GuideFrameMainTaskCompleted()
    : IGuideFrame(Guide::None, {{.text = TextAllTasksDone, .npc = GuideNpcSame}}) {}

GuideFrameMainTask::GuideFrameMainTask()
    : IGuideFrame(Guide::MainTask, {{.text = TextMayorsList, .npc = GuideNpcSame},
                                    {.target = guide::control("GameFrame", "MainTaskCanvas")},
                                    {.act = [this] {
                                        // Closes first, so the guide is gone before the tasks
                                        // open.
                                        Close();
                                        Screens::show("MainTaskFrame");
                                    }}}) {}

GuideBegin GuideFrameMainTask::begins() {
    return guide::nowIf(guide::isQuietCity() && StepManager::Instance()->IsGuideFinish(Guide::DungenSub));
}

void InstallGuideNotes() {
    Screens::add("GuideFrameStaticHelp", [] { return GuideFrameStaticHelp::Instance(); });
    Screens::add("GuideFrameMagicUnLock", [] { return GuideFrameMagicUnLock::Instance(); });
    Screens::add("GuideFrameMainTask", [] { return GuideFrameMainTask::Instance(); });
    Screens::add("GuideFrameMainTaskCompleted", [] { return GuideFrameMainTaskCompleted::Instance(); });
}
