#include "Classes/UI/Pets/PetHatcheryFrame.h"

#include <vector>

#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Pets/PetCards.h"
#include "Classes/UI/Pets/Pet_GashaponFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/base/Random.h"

using namespace engine;

namespace {

constexpr int ReadyEffect = 126;
enum : uint32_t {
    TextHatchesIn = 113008,
    TextOpenNow = 113009,
    TextHatchIt = 113010,
    TextWaitsForTurn = 113014,
    TextWaits = 113040,
    TextNoNest = 113041,
    TextHatches = 113042,
    TextPickEgg = 991704,
    TextNoCardsNeeded = 991705,
    TextFetchEgg = 991706
};

Player_Pet& eggs() { return *Player_Pet::Instance(); }

// Shows a price in sparks; in red if the player has fewer.
void showGems(D_Canvas* canvas, int gems) {
    auto* label = canvas->Find<D_Label>("NumLabel");
    label->SetText(std::to_string(gems));
    label->SetColor(ownCredit() < gems ? Red : White);
}

std::string nestName(int slot) { return formatText("ItemCanvas%d", slot + 1); }

}  // namespace

void PetHatcheryFrame::_initUI() {
    FormBase::_initUI();
    find(m_main, "HeroMainCanvs");
    for (int i = 0; i < Nests; ++i) {
        const std::string nest = "HeroMainCanvs." + nestName(i) + '.';
        get(nest + "EggCanvas")->setTag(i);
        onClick(nest + "EggCanvas", [this, i] { eggClick(i); });
        onClick(nest + "OpenBtn", [this, i] { eggClick(i); });
        onClick(nest + "SpeedBtn", [this, i] { speedClick(i); });
    }
    for (int type = PetEggFirst; type <= PetEggLast; ++type) {
        const std::string button = formatText("HeroMainCanvs.BottomCanvs.Type_%d", type);
        get(button)->setTag(type);
        onClick(button, [this, type] { _eggTypeClickEvt(type); });
    }
    onClick("HeroMainCanvs.BottomCanvs.GuildBtn", [] { Shortcuts::go(From::House, BtnGuildPetHelp); });
    m_pop.attach(this, "CanvasPop", "CanvasShade");
    onClick("CanvasPop.HatchCanvas", [this] { _hatchClickEvt(); });
    onClick("CanvasPop.OpenCanvas", [this] { openClick(); });
    m_captionAt = get("CanvasPop.OpenCanvas.Label");
}

void PetHatcheryFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Hatch));
    setText("CanvasPop.TitleLabel", Texts::Hatch);
    setText("HeroMainCanvs.BottomCanvs.GuildBtn.Label", Texts::EggHelp);
    setText("CanvasPop.CanvasMain.LabelTitle", TextHatchesIn);
    setText("CanvasPop.OpenCanvas.Label", TextOpenNow);
    for (int i = 0; i < Nests; ++i) {
        const std::string nest = "HeroMainCanvs." + nestName(i) + '.';
        setText(nest + "WaitLabel", TextWaitsForTurn);
        setText(nest + "OpenBtn.Label", Texts::Open);
    }
}

void PetHatcheryFrame::_initData() {
    FormBase::_initData();
    if (!eggs().isHatchInfoValid()) eggs().askForHatchInfo();
    eggs().GetPetGashaponInfo();
    m_nextEggAnimation = 0;
    m_lock.release();
    hidePop();
    _updateHatchInfoUI();
    _updateEggUI();
}

void PetHatcheryFrame::_doClose() {
    for (int i = 0; i < Nests; ++i) stopEgg(i);
    FormBase::_doClose();
}

void PetHatcheryFrame::Refresh() {
    if (!IsShow()) return;
    hidePop();
    _updateHatchInfoUI();
    _updateEggUI();
}

void PetHatcheryFrame::RespUpdatePetEggInfo() {
    if (IsShow()) _updateEggUI();
}

void PetHatcheryFrame::Update(float seconds) {
    if (!IsShow()) return;
    showTime();
    if (m_pop.isShown()) _updatePopUI();
    _updateEggBreathingTime(seconds);
}

// --- Nests

void PetHatcheryFrame::_updateHatchInfoUI() {
    // If the server has refused, the nests stay as they were.
    if (eggs().isHatchInfoLoaded() && !eggs().isHatchInfoValid()) return;
    for (int i = 0; i < Nests; ++i) _updateHatchSlot(i);
    showTime();
}

void PetHatcheryFrame::_updateHatchSlot(int slot) {
    auto* nest = m_main->Find<D_Canvas>(nestName(slot));
    const PetHatchSlotStatus state = eggs().GetHatchSlotStatus(slot);
    nest->SetPicture("Base1Img", state == HatchReady ? "ui/res/Pet/nest_warm.png" : "ui/res/Pet/nest.png");
    nest->Show("Base2Img", state == HatchWaiting);
    nest->Show("Base3Img", state == HatchBreeding);
    nest->Show("TimeCanvas", state == HatchBreeding);
    nest->Show("WaitLabel", state == HatchWaiting);
    nest->Show("SpeedBtn", state == HatchBreeding);
    nest->Show("OpenBtn", state == HatchReady);
    nest->Show("PlaceImg", state == HatchEmpty);
    const bool isFirstEmpty =
        state == HatchEmpty && (slot == 0 || eggs().GetHatchSlotStatus(slot - 1) != HatchEmpty);
    nest->Show("EmptyLabel", isFirstEmpty);
    auto* egg = nest->Find<D_Canvas>("EggCanvas");
    egg->setVisible(state != HatchEmpty);
    egg->SetTouchEnable(state != HatchEmpty);
    egg->Show("LightImg", state == HatchBreeding);
    egg->Show("GrayImg", state == HatchWaiting);
    if (state != HatchEmpty)
        egg->SetPicture("EggImg", Player_Pet::GetPetEggResourse(eggs().GetHatchInfo().slots[slot]));
    if (state == HatchReady)
        _playEggCompleteEffect(slot);
    else
        stopEgg(slot);
}

void PetHatcheryFrame::showTime() {
    for (int i = 0; i < Nests; ++i) {
        if (eggs().GetHatchSlotStatus(i) != HatchBreeding) continue;
        auto* nest = m_main->Find<D_Canvas>(nestName(i));
        nest->SetText("TimeCanvas.NumLabel", FormateDateTime(eggs().GetHatchTime()));
        showGems(nest->Find<D_Canvas>("SpeedBtn"), Player_Pet::GetHatchGemNum(eggs().GetHatchTime()));
    }
}

void PetHatcheryFrame::eggClick(int slot) {
    const PetHatchSlotStatus state = eggs().GetHatchSlotStatus(slot);
    if (state == HatchEmpty) return;
    if (state != HatchReady) return _showPopHatchInfo(slot, eggs().GetHatchInfo().slots[slot]);
    m_lock.ask([slot] { return eggs().openHatchedEgg(slot); });
}

void PetHatcheryFrame::speedClick(int slot) {
    const int gems = Player_Pet::GetHatchGemNum(eggs().GetHatchTime());
    if (eggs().GetHatchSlotStatus(slot) == HatchBreeding && gems > 0) payForEgg(gems, slot);
}

// --- Eggs that wait for a nest

void PetHatcheryFrame::_updateEggUI() {
    for (int i = 0; i < Nests; ++i)
        m_main->SetText(nestName(i) + ".EmptyLabel", eggs().GetPetEggNum() ? TextPickEgg : TextFetchEgg);
    for (int type = PetEggFirst; type <= PetEggLast; ++type) {
        auto* button = m_main->Find<D_Canvas>(formatText("BottomCanvs.Type_%d", type));
        const int count = eggs().GetPetEggNum(type);
        button->SetText("NumLabel", timesText(count));
        button->Find<D_Image>("EggImg")->SetGray(!count);
        button->Show("AddImg", !count);
    }
}

void PetHatcheryFrame::_eggTypeClickEvt(int type) {
    if (eggs().GetPetEggNum(type)) return _showPopHatchInfo(NoHatchSlot, type);
    Close();
    Pet_GashaponFrame::Instance()->Show();
}

// --- One egg

void PetHatcheryFrame::hidePop() {
    m_pop.hide();
    m_popSlot = NoHatchSlot;
    m_popType = 0;
}

void PetHatcheryFrame::_showPopHatchInfo(int slot, int type) {
    if (!isPetEgg(type)) return;
    if (slot == NoHatchSlot && !eggs().GetPetEggNum(type)) return;
    if (m_pop.isShown()) return hidePop();
    m_popSlot = slot;
    m_popType = type;
    m_pop.show();
    _updatePopUI();
}

int PetHatcheryFrame::_getPopHatchTime() const {
    if (!eggs().isHatchInfoValid() || !m_pop.isShown()) return 0;
    const PetHatchSlotStatus state = eggs().GetHatchSlotStatus(m_popSlot);
    if (state == HatchBreeding) return eggs().GetHatchTime();
    return m_popSlot == NoHatchSlot || state == HatchWaiting ? eggs().GetEggHatchTime(m_popType) : 0;
}

void PetHatcheryFrame::_updatePopUI() {
    // Nests are filled from the first one on, so one is free if the last one is.
    const bool isNestFree = eggs().isHatchInfoValid() && !eggs().GetHatchInfo().slots[Nests - 1];
    const bool isInNest = m_popSlot != NoHatchSlot;
    D_Canvas* pop = m_pop.canvas();
    if (isInNest)
        pop->SetText("HatchCanvas.Label",
                     eggs().GetHatchSlotStatus(m_popSlot) == HatchBreeding ? TextHatches : TextWaits);
    else
        pop->SetText("HatchCanvas.Label", isNestFree ? TextHatchIt : TextNoNest);
    pop->Enable("HatchCanvas", !isInNest && isNestFree);
    pop->SetPicture("CanvasMain.EggImg", Player_Pet::GetPetEggResourse(m_popType));
    pop->SetText("CanvasMain.NumLabel", timesText(Player_Pet::GetEggPets(m_popType)));
    const bool areCardsNeeded = anyPetNeedsCards();
    for (const char* part : {"PetImg", "NumLabel"})
        pop->Show(std::string("CanvasMain.") + part, areCardsNeeded);
    pop->SetText("CanvasMain.GrownLabel", areCardsNeeded ? "" : GetTextInfo(TextNoCardsNeeded));
    const int time = _getPopHatchTime();
    pop->SetText("CanvasMain.LabelTime", FormateDateTime(time));
    showPopPrice(Player_Pet::GetHatchGemNum(time));
}

// Shows the price on the button that opens the egg. Without a price, the button's caption is centred.
void PetHatcheryFrame::showPopPrice(int gems) {
    const bool hasPrice = gems > 0;
    auto* button = m_pop.canvas()->Find<D_Canvas>("OpenCanvas");
    showGems(button, gems);
    for (const char* part : {"NumLabel", "CashImg"}) button->Show(part, hasPrice);
    D_Control* caption = button->Find("Label");
    const Size room = button->getContentSize(), own = caption->getContentSize();
    const Point centred{(room.width - own.width) / 2, (room.height - own.height) / 2};
    caption->setPosition(hasPrice ? m_captionAt.at() : centred);
}

void PetHatcheryFrame::_hatchClickEvt() {
    eggs().MyRequestPetEggHatch(m_popType);
    hidePop();
}

void PetHatcheryFrame::openClick() {
    if (!eggs().isHatchInfoValid() || !m_pop.isShown()) return;
    const int gems = Player_Pet::GetHatchGemNum(_getPopHatchTime());
    const int slot = m_popSlot, type = m_popType;
    hidePop();
    payForEgg(gems, slot, type);
}

void PetHatcheryFrame::payForEgg(int gems, int slot, int type) {
    constexpr bool paid = true;
    PayAlertFrame::Instance()->DoPay(PayCredits, gems, PayPetEgg, {slot, type, paid}, this);
}

// --- Animations of the eggs

void PetHatcheryFrame::_updateEggBreathingTime(float seconds) {
    m_nextEggAnimation -= seconds;
    if (m_nextEggAnimation > 0) return;
    m_nextEggAnimation = float(3 + randomInt() % 4);
    std::vector<D_Control*> held;
    for (int type = PetEggFirst; type <= PetEggLast; ++type) {
        D_Control* egg = m_main->Find(formatText("BottomCanvs.Type_%d.EggImg", type));
        egg->stopActions();
        egg->setScale(1);
        if (eggs().GetPetEggNum(type)) held.push_back(egg);
    }
    // `m_nextEggAnimation` is random, so it also chooses the egg.
    if (!held.empty()) _playEggBreathingAnim(held[size_t(m_nextEggAnimation) % held.size()]);
}

void PetHatcheryFrame::_playEggBreathingAnim(D_Control* egg) {
    constexpr float each = 0.03f;  // seconds for each step
    std::vector<FiniteAction*> steps;
    float strength = 12;  // percent by which the egg is stretched
    for (int pass = 0; pass < 4; ++pass, strength *= 0.6f)
        for (float stretch : {1 / (1 + strength / 100), 1 + strength / 200}) {
            steps.push_back(ScaleTo::create(each, stretch, 1 / stretch));
            steps.push_back(ScaleTo::create(each, 1));
        }
    egg->setAnchor({0.5f, 0.3f});
    egg->run(Sequence::create(steps));
}

void PetHatcheryFrame::_playEggCompleteEffect(int slot) {
    if (m_ready[size_t(slot)].isPlaying()) return;
    D_Control* egg = m_main->Find(nestName(slot) + ".EggCanvas");
    m_ready[size_t(slot)].play(ReadyEffect, egg);
    std::vector<FiniteAction*> steps{Delay::create(0.2f + float(randomInt() % 6) / 10)};
    float angle = 20;  // degrees
    for (int pass = 0; pass < 3; ++pass, angle *= 0.4f)
        for (auto [seconds, to] : {std::pair(0.04f, -angle), {0.08f, angle}, {0.04f, 0.f}})
            steps.push_back(RotateTo::create(seconds, to));
    steps.push_back(Delay::create(1));
    D_Control* picture = m_main->Find(nestName(slot) + ".EggCanvas.EggImg");
    picture->stopActions();
    picture->setAnchor({0.5f, 0.12f});
    picture->run(RepeatForever::create(Sequence::create(steps)));
}

void PetHatcheryFrame::stopEgg(int slot) {
    if (!layout()) return;
    m_ready[size_t(slot)].stop();
    D_Control* picture = m_main->Find(nestName(slot) + ".EggCanvas.EggImg");
    picture->stopActions();
    picture->setRotation(0);
}
