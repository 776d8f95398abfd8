#include "Classes/UI/Pets/Pet_GashaponFrame.h"

#include "Classes/Data/PetTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Pets/PetHatcheryFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int ClosedDoor = 117, OpenedDoor = 116;  // effects; the type of the egg is added to `OpenedDoor`
constexpr int DoorSound = 1051;
constexpr float EggShown = 3;  // seconds
// The help shows more spent sparks as "900+".
constexpr uint32_t MostCredits = 900;
enum : uint32_t {
    TextAboutLoft = 113016,
    TextSparksSpentToday = 113017,
    TextTapBeside = 113018,
    TextNoDraws = 113055,
    TextDrawsLeftToday = 991702
};

Player_Pet& eggs() { return *Player_Pet::Instance(); }

}  // namespace

Pet_GashaponFrame::Pet_GashaponFrame() : BaseFrame("Pet_Gashapon.xml") {
    m_bCenter = m_bMutex = m_bShade = true;
}

void Pet_GashaponFrame::_initUI() {
    BaseFrame::_initUI();
    m_help.attach(this, "CanvasPop", "ShadeBg");
    m_rules.attach(get<D_Canvas>("CanvasPop"), {.label = "Txt", .text = "ScrollTxt"});
    onClick("CanvasHouse.GashaponCanvas", [this] { draw(); });
    onClick("CanvasHouse.HatcheryCanvas", [this] {
        Close();
        PetHatcheryFrame::Instance()->Show();
    });
    onClick("BtnClose", [this] { Close(); });
    onClick("CanvasHouse.HelpCanvas.Canvas", [this] {
        if (eggs().hasEggInfo()) _showHelp();
    });
}

void Pet_GashaponFrame::_setText() {
    BaseFrame::_setText();
    const std::pair<const char*, uint32_t> texts[] = {
        {"CanvasPop.TaskCanvas.Label", Texts::ThingsToDo},
        {"CanvasPop.CreditNumCanvas.Label", TextSparksSpentToday},
        {"CanvasPop.TitleCanvas.Label", Texts::Help},
        {"CanvasPop.TipLabel", TextTapBeside},
        {"CanvasHouse.HatcheryCanvas.Label", Texts::Hatch},
        {"CanvasHouse.GashaponCanvas.Label", Texts::NewEggs},
        {"CanvasHouse.NumTitle", TextDrawsLeftToday}};
    for (auto [label, text] : texts) setText(label, text);
    m_rules.SetText(GetTextInfo(TextAboutLoft));
}

void Pet_GashaponFrame::_initData() {
    BaseFrame::_initData();
    m_help.hide();
    RequestPetGashaponInfo();
    _updateUI();
    _closeDoor();
    // If the player hasn't learned yet how an egg gets into a nest, a guide shows it.
    StepManager::Instance()->CheckGuideByFormShow(Guide::PetEgg);
}

void Pet_GashaponFrame::Close(bool animated) {
    if (!IsShow()) return;
    m_door.stop();
    get("CanvasHouse.GashaponCanvas")->stopActions();
    BaseFrame::Close(animated);
    m_help.hide();
    City::refreshBar();
    g_bDoCheckNotify = true;
}

void Pet_GashaponFrame::Refresh() {
    if (!IsShow()) return;
    _updateUI();
    // While a drawn egg is shown, the numbers of eggs don't change: `_closeDoor` updates them.
    if (get("CanvasHouse.NumLabel")->isVisible()) _updateEggNum();
}

void Pet_GashaponFrame::_updateUI() {
    enable("CanvasHouse.GashaponCanvas", eggs().hasEggInfo());
    setText("CanvasHouse.NumLabel", std::to_string(eggs().GetPetGashaponInfo().draws));
}

void Pet_GashaponFrame::_updateEggNum() {
    for (int type = PetEggFirst; type <= PetEggLast; ++type)
        setText(formatText("CanvasHouse.EggCanvas_%d.Num", type), std::to_string(eggs().GetPetEggNum(type)));
}

// --- A draw: the door opens, and shows the egg

void Pet_GashaponFrame::draw() {
    // The player can draw again before the last egg has left the screen.
    _closeDoor();
    if (!eggs().hasEggInfo()) return;
    if (!eggs().GetPetGashaponInfo().draws) return say(TextNoDraws);
    if (eggs().GetPetEggMinRemainNum() <= 0) return say(Texts::NoEggPlace);
    RequestPetGashapon();
}

void Pet_GashaponFrame::RespPetGashapon(const MSG_RESP_PET_GASHAPON& m) {
    if (!IsShow() || m.result) return;
    for (const auto& egg : Message::entries(m.eggs, m.count))
        if (!egg.flag) return _playDoor(egg.type);
}

void Pet_GashaponFrame::_playDoor(int egg) {
    showDrawsLeft(false);
    D_Control* door = get("CanvasHouse.CanvasDoor");
    setPicture("CanvasHouse.CanvasDoor.Egg", Player_Pet::GetPetEggResourse(egg));
    show("CanvasHouse.CanvasDoor.Egg", true);
    D_Control* picture = get("CanvasHouse.CanvasDoor.Egg");
    picture->stopActions();
    picture->setScale(0.3f);
    picture->run(Sequence::create({ScaleTo::create(0.3f, 1.15f), ScaleTo::create(0.1f, 1)}));
    m_door.play(OpenedDoor + egg, door);
    AudioManager::Instance()->PlayEffect(DoorSound);
    _playEnd();
}

void Pet_GashaponFrame::_playEnd() {
    _updateEggNum();
    D_Control* button = get("CanvasHouse.GashaponCanvas");
    button->markAsNew();  // ignores taps that continue the last ones, before the player has seen this egg
    button->stopActions();
    button->run(Sequence::create(
        {Delay::create(EggShown), Call::create(bind(this, &Pet_GashaponFrame::_closeDoor))}));
}

void Pet_GashaponFrame::_closeDoor() {
    m_door.play(ClosedDoor, get("CanvasHouse.CanvasDoor"));
    show("CanvasHouse.CanvasDoor.Egg", false);
    showDrawsLeft(true);
    get("CanvasHouse.GashaponCanvas")->stopActions();
    _updateEggNum();
}

void Pet_GashaponFrame::showDrawsLeft(bool shown) {
    for (const char* part : {"NumGround", "NumTitle", "NumLabel"})
        show(std::string("CanvasHouse.") + part, shown);
}

// --- Help: how to get more draws

void Pet_GashaponFrame::_showHelp() {
    constexpr int lamps = 2;  // lamps in the layout, for the first two tasks of the day
    m_help.show();
    showSpentSparks();
    const int tasks = eggs().GetPetGashaponInfo().tasks;
    setText("CanvasPop.TaskCanvas.Num", formatText("%d/%d", tasks, int(petTables().hatching().tasksADay())));
    for (int i = 0; i < lamps; ++i) show(formatText("CanvasPop.TaskCanvas.Canvas_%d.Img", i + 1), i < tasks);
}

// Shows a bar for each amount of spent sparks that gives a further draw. A bar begins where the last one ends.
void Pet_GashaponFrame::showSpentSparks() {
    constexpr size_t bars = 3;
    const std::string canvas = "CanvasPop.CreditNumCanvas.";
    const std::vector<int32_t>& amounts = petTables().hatching().Gem;
    const uint32_t spent = eggs().GetPetGashaponInfo().credits;
    setText(canvas + "Num", spent > MostCredits ? std::to_string(MostCredits) + "+" : std::to_string(spent));
    int64_t begin = 0;
    bool isReached = true;
    for (size_t i = 0; i < bars; ++i) {
        const std::string part = canvas + formatText("Canvas_%d.", int(i) + 1);
        const int64_t end = i < amounts.size() ? amounts[i] : 0;
        const bool isFull = spent >= end;
        setText(part + "NumLabel", std::to_string(end));
        show(part + "Img", isReached);
        auto* bar = get<D_Image>(part + "Img");
        if (isFull)
            bar->SetRatio(1, 1);
        else
            bar->SetRatio(double(spent) - double(begin), double(end - begin));
        isReached &= isFull;
        begin = end;
    }
}
