#include "Classes/UI/Barracks/BarracksFrame.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Town/Training.h"
#include "Classes/Net/NetCenter/TasksMessages.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Town/BuildingViews.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t {
    TextTotal = 1102,
    TextFinish = 1105,
    TextRoom = 1106,
    TextLevel = 60015,
    TextTip = 60017,
    TextTitle = 60018,
    TextNoRoom = 60019,
    TextCantFinish = 60020,
    TextFull = 991511
};

bool isBarracks(const Building& building) { return building.GetBaseID() == Houses::DrillYard; }

int barracksOwned() {
    return int(std::ranges::count_if(player().GetBuildingList(),
                                     [](const auto& entry) { return isBarracks(*entry.second); }));
}

float secondsLeft(const Training::Queue& queue) {
    float total = 0;
    for (const BuildSoldier& entry : queue) total += entry.seconds;
    return total;
}

}  // namespace

void BarracksFrame::_initUI() {
    FormBase::_initUI();
    find(m_queue, "CanvasMain.CanvasTop.CanvasPro.ListBoxPro");
    find(m_cards, "CanvasMain.CanvasSoldier.ListBoxSoldier");
    m_soldierPage.attach(this);
    onClick("BackImg", &BarracksFrame::_btnClick);
    onClick("CanvasMain.CanvasTop.CanvasTotal.CanvasSpeed", &BarracksFrame::_btnSpeedClick);
    onClick("NextCanvs", &BarracksFrame::_btnNextClick);
}

void BarracksFrame::_setText() {
    FormBase::_setText();
    setText("CanvasMain.CanvasTop.CanvasTotal.LabelSpeed", TextFinish);
    setText("CanvasMain.CanvasTop.CanvasTotal.LabelTotal", TextTotal);
    setText("CanvasMain.CanvasTop.LabelSpaceTag", TextRoom);
    constexpr float gap = 10;
    placeBehind(get<D_Label>("CanvasMain.CanvasTop.LabelSpaceTag"), get("CanvasMain.CanvasTop.LabelSpace"),
                gap);
    m_soldierPage.setText();
}

void BarracksFrame::Show(int32_t barracks) {
    m_barracks = barracks;
    FormBase::Show();
}

void BarracksFrame::ShowFor(const ScreenTarget& target) { Show(target.building); }

void BarracksFrame::_initData() {
    FormBase::_initData();
    Refresh();
    m_cards->SetScrollEnabled(!StepManager::Instance()->IsRunning());
    showPage(Page::List);
}

void BarracksFrame::_closeClickEvt(D_Control* control) {
    FormBase::_closeClickEvt(control);
    City::refreshBar();
}

void BarracksFrame::showPage(Page page) {
    const bool details = page == Page::Soldier;
    if (!details) m_soldierPage.hide();
    show("CanvasMain", !details);
    show("BackImg", details);
    show("NextCanvs", !details && barracksOwned() > 1);
    if (!details) SetTitle(m_title);
}

// --- The list

void BarracksFrame::Refresh() {
    if (!layout() || !IsShow()) return;
    fillQueue();
    if (m_cards->Count())
        markCards();
    else
        fillCards();
}

void BarracksFrame::fillQueue() {
    const Training& training = *playerTraining;
    const Training::Queue* queue = training.GetBuildSoldierList(m_barracks);
    buildInPlace(m_queue, queue ? int(queue->size()) : 0);
    for (int i = 0; i < m_queue->Count(); ++i) {
        const BuildSoldier& entry = (*queue)[size_t(i)];
        const T_SoldierInfo* kind = soldierKind(entry.soldier);
        auto* card = m_queue->Data(i)->Find<D_Canvas>("ItemCanvas");
        card->setVisible(kind);
        if (!kind) continue;
        card->setTag(entry.soldier);
        onClick(card, &BarracksFrame::_btnCancelSoldierClick);
        card->SetPicture("ImgSoldier", kind->Icon_s);
        card->SetText("LabelNum", std::to_string(entry.count));
        card->Show("ProCreate", i == 0);
        card->Show("ProCreateLabel", i == 0);
    }
    const int queued = training.queuedSpace(m_barracks), room = Training::capacity(m_barracks);
    m_title = formatText(GetTextInfo(TextTitle), queued, room);
    if (!get("CanvasInfo")->isVisible()) SetTitle(m_title);  // the page about a kind has its own title
    const int taken = training.trainedSpace(m_barracks) + queued;
    setText("CanvasMain.CanvasTop.LabelSpace", formatText("%d/%d", taken, room));
    setText("CanvasMain.CanvasTop.LabelTip", taken > room ? TextFull : TextTip);
    show("CanvasMain.CanvasTop.CanvasTotal", queue);
    show("CanvasMain.CanvasTop.CanvasPro", queue);
    get<D_Image>("CanvasMain.CanvasTop.CanvasTotal.CanvasSpeed.ImgBkg")
        ->SetGray(!training.CheckSpeedSoldier(m_barracks));
    Update(0);
}

void BarracksFrame::Update(float) {
    const Training::Queue* queue = IsShow() ? playerTraining->GetBuildSoldierList(m_barracks) : nullptr;
    if (!queue || m_queue->Count() == 0) return;
    const float total = secondsLeft(*queue);
    setText("CanvasMain.CanvasTop.CanvasTotal.LabelTotalNum", timeLeft(total));
    setText("CanvasMain.CanvasTop.CanvasTotal.CanvasSpeed.NumLabel",
            std::to_string(Player::SoldierTimeExchange(int(total))));
    const BuildSoldier& first = queue->front();
    auto* card = m_queue->Data(0)->Find<D_Canvas>("ItemCanvas");
    // How long the soldier who is trained now has already been in training.
    const float done = std::clamp(float(first.each * first.count) - first.seconds, 0.f, float(first.each));
    card->Find<D_ProgressEx>("ProCreate")->SetMaximum(std::max(first.each, 1));
    card->Find<D_ProgressEx>("ProCreate")->SetContentValue(int(done));
    card->Find<D_Label>("ProCreateLabel")->SetText(timeLeft(float(first.each) - done));
}

void BarracksFrame::fillCards() {
    m_cards->RemoveAll();
    std::vector<int> locked;  // kinds that are still locked: their cards come last
    for (const auto& [id, kind] : soldierTables().soldiers()) {
        if (missingFor(id))
            locked.push_back(id);
        else
            addCard(id);
    }
    for (int id : locked) addCard(id);
    markCards();
}

void BarracksFrame::addCard(int soldier) {
    auto* card = m_cards->Append()->Find<D_Canvas>("ItemCanvas");
    card->setTag(soldier);
    onClick(card, &BarracksFrame::_btnCreateSoldierClick);
    card->AppendEvent(EvtHeld, this, &BarracksFrame::_btnCreateSoldierKeepClick);
    card->AppendEvent(EvtTouchDown, bind(this, [this](D_Control*) {
                          m_held = m_filled = false;
                          m_free = freeSpace();
                      }));
    card->Find<D_Image>("ImgSoldier")->SetImage(soldierKind(soldier)->Icon_s);
    card->Find<D_Label>("LabelName")->SetTextId(uint32_t(soldierKind(soldier)->NameId));
    D_Control* info = card->Find("ImgInfoCanvas");
    info->setTag(soldier);
    onClick(info, &BarracksFrame::_btnInfoSoldierClick);
}

void BarracksFrame::markCards() {
    for (int i = 0; i < m_cards->Count(); ++i) {
        auto* card = m_cards->Data(i)->Find<D_Canvas>("ItemCanvas");
        const int soldier = card->getTag();
        const SoldierDepend* missing = missingFor(soldier);
        const T_SoldierLvlInfo* level = soldierLevel(soldier);
        const bool grey = missing || !playerTraining->CheckCreateSoldierNum(m_barracks, uint16_t(soldier));
        for (const char* image : {"ImgSoldier", "ImgBkg", "BuyImg", "ImageCrys", "ImgInfoCanvas.ImgInfo"})
            card->Find<D_Image>(image)->SetGray(grey);
        card->Show("Light", !grey);
        card->Find<D_Label>("LabelCrys")->SetText(level ? std::to_string(level->BuildCrystal) : "");
        card->Find<D_Label>("LabelNum")
            ->SetText(missing ? "" : levelTextApart(player().GetSoldierLevel(uint16_t(soldier))));
        card->Find<D_Label>("LabelTip")->SetText(missing ? lockedText(*missing) : "");
    }
}

// --- Ordering

// The space for which no soldiers have been ordered yet.
int BarracksFrame::freeSpace() const {
    return Training::capacity(m_barracks) - playerTraining->queuedSpace(m_barracks) -
           playerTraining->trainedSpace(m_barracks);
}

bool BarracksFrame::_checkCreateSoldier(int soldier) {
    if (const SoldierDepend* missing = missingFor(soldier)) {
        say(needsText(*missing));
        if (player().GetTrainingBuilding()) AlertFrame::Instance()->Show(AlertGoToTraining, {}, this);
        return false;
    }
    const bool fits = playerTraining->CheckCreateSoldierNum(m_barracks, uint16_t(soldier));
    if (!fits) say(TextNoRoom);
    return fits;
}

void BarracksFrame::pay(int soldier, int count) {
    if (const T_SoldierLvlInfo* level = soldierLevel(soldier))
        PayAlertFrame::Instance()->DoPay(PayCrystal, level->BuildCrystal, PayTrain,
                                         {m_barracks, soldier, count}, this);
}

void BarracksFrame::_createSoldierClick(int soldier) {
    if (!_checkCreateSoldier(soldier)) return;
    // While a guide is running, one tap orders enough soldiers to fill the yard.
    const int space = std::max<int>(soldierKind(soldier)->Space, 1);
    pay(soldier, StepManager::Instance()->IsRunning() ? std::max(freeSpace() / space, 1) : 1);
}

void BarracksFrame::_btnCreateSoldierClick(D_Control* card) {
    if (std::exchange(m_held, false)) return;
    _createSoldierClick(card->getTag());
}

// A held finger orders soldiers until the yard is full: a soldier without space would keep the whole queue
// from being finished for sparks. To order more, the player lifts his finger and taps again.
void BarracksFrame::_btnCreateSoldierKeepClick(D_Control* card) {
    if (m_filled) return;
    const int space = soldierKind(card->getTag())->Space;
    // There was no space when the finger came down, so the player wants to order more.
    const bool wasFull = m_free <= 0;
    m_free -= space;
    m_filled = !wasFull && m_free < space;
    AudioManager::Instance()->PlayEffect(Tap);
    m_held = true;
    if (_checkCreateSoldier(card->getTag())) pay(card->getTag(), 1);
}

void BarracksFrame::_btnCancelSoldierClick(D_Control* card) {
    playerTraining->CancelSoldier(m_barracks, card->getTag());
}

void BarracksFrame::_btnSpeedClick(D_Control*) {
    const Training::Queue* queue = playerTraining->GetBuildSoldierList(m_barracks);
    if (!queue || !playerTraining->CheckSpeedSoldier(m_barracks)) return say(TextCantFinish);
    PayAlertFrame::Instance()->DoPay(PayCredits, Player::SoldierTimeExchange(int(secondsLeft(*queue))),
                                     PayFinishTraining, {m_barracks}, this);
}

void BarracksFrame::_btnNextClick(D_Control*) {
    const Building* next = goToNextBuilding(m_barracks, isBarracks);
    if (!next) return;
    m_barracks = next->GetID();
    _initData();
}

// --- The page about a kind

void BarracksFrame::_btnInfoSoldierClick(D_Control* button) {
    if (!StepManager::Instance()->IsRunning()) ShowSoldier(button->getTag());
}

void BarracksFrame::ShowSoldier(int soldier) {
    if (!IsShow() || !soldierKind(soldier)) return;
    showPage(Page::Soldier);
    RequesCompleteActiveTask(TaskToSeeSoldier);
    if (!m_soldierPage.show(soldier)) return;
    const int level = soldierLevel(soldier)->Lvl;
    SetTitle(formatText(GetTextInfo(TextLevel), soldierName(soldier), level));
}

void BarracksFrame::_btnClick(D_Control*) { showPage(Page::List); }
