#include "Classes/UI/Pets/PetGetFrame.h"

#include <algorithm>

#include "Classes/Data/PetTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/Faces.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/TipFrames.h"
#include "Classes/UI/Pets/PetCards.h"
#include "Classes/UI/Pets/PetHatcheryFrame.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/scene/Scheduler.h"

using namespace engine;

namespace {

enum : uint32_t { TextNextEgg = 34767 };

constexpr int ShellEffect = 243, BurstEffect = 120;
// Effects on cards: `SingleEffect` if the egg has only one pet, `PreciousEffects` for precious pets.
constexpr int SingleEffect = 242, PreciousEffects[] = {121, 122, 65};
constexpr int OpenSound = 1041, CardSound = 1042;
constexpr size_t MostCards = 10, InARow = 5;
constexpr float Interval = 0.2f, Flight = 0.22f;  // seconds between two cards, and until a card is in place
constexpr float SingleScale = 1.8f;               // size of the card if the egg has only one pet

const T_HeroInfo* kindOf(uint16_t pet) {
    const T_PetInfo* row = petTables().GetPetInfo(pet);
    return row ? row->hero : nullptr;
}

// The picture of the opened egg; empty for unknown types.
std::string openEgg(int type) {
    std::string picture = Player_Pet::GetPetEggResourse(type);
    return picture.empty() ? picture : picture.insert(picture.rfind('.'), "_open");
}

}  // namespace

PetGetFrame::PetGetFrame() : BaseFrame("PetGet.xml") { m_bCenter = m_bMutex = m_bShade = true; }

void PetGetFrame::_initUI() {
    BaseFrame::_initUI();
    for (int i = 1; auto* card = optional<D_Canvas>(formatText("AllItem.Item_%d", i)); ++i) {
        m_cards.push_back(card);
        m_slots.push_back(card);
        onTap(card, this, [this, card] {
            const auto pet = size_t(card->getTag());
            if (pet >= m_batch.pets.size()) return;
            TipPopFrame::Instance()->Show(TipPet, m_batch.pets[pet], 1);
            SetPopFrame(TipPopFrame::Instance());
        });
    }
    m_boxHome = get("BoxCa");
    m_continueAt = get("BottomCanvas.ContinueBtn");
    m_exitAt = get("BottomCanvas.ExitBtn");
    onClick("BottomCanvas.ContinueBtn", [this] { continueClick(); });
    onClick("BottomCanvas.ExitBtn", [this] {
        enableButtons(false);
        _tryExit();
    });
}

void PetGetFrame::_setText() {
    BaseFrame::_setText();
    setText("BottomCanvas.ContinueBtn.Label", TextNextEgg);
    setText("BottomCanvas.ExitBtn.Label", Texts::Ok);
}

void PetGetFrame::_initData() {
    BaseFrame::_initData();
    RequestPetGashaponInfo();
    _initBox();
}

void PetGetFrame::Close(bool animated) {
    m_effects.stop();
    Scheduler::unschedule(bind(this, &PetGetFrame::_showNextItem));
    m_waiting.clear();
    m_batch = {};
    m_state = Idle;
    BaseFrame::Close(animated);
    g_bDoCheckNotify = true;
}

// --- Opening eggs, one after the other

void PetGetFrame::GoShowOpenEgg(const MSG_RESP_PET_OPEN_EGG& m) {
    if (m.result) return;
    RewardBatchPets batch{.type = FromNest, .egg = m.type};
    for (const auto& pet : Message::entries(m.pets, m.count))
        batch.pets.insert(batch.pets.end(), std::min<size_t>(pet.count, MostCards), pet.id);
    std::stable_sort(batch.pets.begin(), batch.pets.end(), [](uint16_t a, uint16_t b) {
        const auto quality = [](uint16_t pet) { return kindOf(pet) ? int(kindOf(pet)->Quality) : -1; };
        return quality(a) < quality(b);
    });
    m_waiting.push_back(std::move(batch));
    _showRewardPets();
}

void PetGetFrame::_showRewardPets() {
    if (m_waiting.empty()) return;
    // While the last pets are shown, the next ones wait until the player taps a button.
    if (IsShow() && m_state == Flying) return;
    if (IsShow() && m_state == AllShown) return _updateBottomBtns();
    m_batch = std::move(m_waiting.front());
    m_waiting.pop_front();
    if (IsShow()) return _initData();
    if (StepManager::Instance()->IsRunning()) StepManager::Instance()->Pause();
    Show();
}

void PetGetFrame::_initBox() {
    m_state = Flying;
    m_next = 0;
    m_effects.stop();
    Scheduler::unschedule(bind(this, &PetGetFrame::_showNextItem));
    enableButtons(true);
    for (const char* button : {"ContinueBtn", "ExitBtn"}) show(std::string("BottomCanvas.") + button, false);
    show("AllItem", false);
    for (D_Canvas* card : m_cards) {
        card->stopActions();
        card->setVisible(false);
        card->SetTouchEnable(false);
    }
    D_Control* box = get("BoxCa");
    setPicture("BoxCa.ImgEgg", Player_Pet::GetPetEggResourse(m_batch.egg));
    box->stopActions();
    box->setPosition(m_boxHome);
    box->setVisible(true);
    shakeBox();
    AudioManager::Instance()->PlayEffect(OpenSound);
}

void PetGetFrame::shakeBox() {
    D_Control* box = get("BoxCa");
    const float up = uiScaled(100);
    box->setScale(0.3f);
    box->setRotation(0);
    box->run(Sequence::create({Delay::create(0.4f), RotateTo::create(0.07f, 9), RotateTo::create(0.12f, -9),
                               RotateTo::create(0.12f, 11), RotateTo::create(0.12f, -11),
                               RotateTo::create(0.07f, 0)}));
    box->run(
        Sequence::create({ScaleTo::create(0.12f, 1.15f), ScaleTo::create(0.1f, 0.9f),
                          ScaleTo::create(0.1f, 1), Delay::create(0.68f),
                          Together::create({MoveBy::create(0.28f, {0, up}), ScaleTo::create(0.28f, 0.8f)}),
                          Call::create(bind(this, &PetGetFrame::_boxFlyEnd))}));
}

void PetGetFrame::_boxFlyEnd() {
    setPicture("BoxCa.ImgEgg", openEgg(m_batch.egg));
    m_effects.add(ShellEffect, get("BoxCa"));
    m_effects.add(BurstEffect, get("EffectCa"));
    show("AllItem", true);
    Scheduler::schedule(bind(this, &PetGetFrame::_showNextItem), Interval);
    _showNextItem(0);
}

std::vector<Point> PetGetFrame::places(size_t count) const {
    if (m_slots.size() < MostCards) return {m_slots.begin(), m_slots.end()};
    const float step = m_slots[1].x() - m_slots[0].x(), middle = m_slots[InARow / 2].x();
    const float upper = m_slots[0].at().y, lower = m_slots[InARow].at().y;
    std::vector<Point> places;
    const auto addRow = [&](size_t cards, float y) {
        for (size_t i = 0; i < cards; ++i)
            places.push_back({middle + (float(i) - float(cards - 1) / 2) * step, y});
    };
    if (count <= InARow) {
        addRow(count, (upper + lower) / 2);
    } else {
        addRow((count + 1) / 2, upper);
        addRow(count / 2, lower);
    }
    return places;
}

void PetGetFrame::_showNextItem(float) {
    const size_t count = std::min({m_batch.pets.size(), MostCards, m_cards.size()});
    const size_t at = m_next++;
    if (at == count) return;  // a pause after the last card
    if (at > count) {
        Scheduler::unschedule(bind(this, &PetGetFrame::_showNextItem));
        return _flyAllItemsEnd();
    }
    D_Canvas* card = m_cards[at];
    const T_HeroInfo* kind = kindOf(m_batch.pets[at]);
    card->setTag(int(at));
    card->setVisible(true);
    card->SetPicture("ImgPetHead", kind ? kind->Icon_s : "");
    card->SetPicture("bkg", kind ? petPicture("ui/res/Pet/add_item_ico_%d.png", *kind) : "");
    card->SetText("LvlNum", kind ? GetTextInfo(uint32_t(kind->NameID)) : "");
    card->Show("LvlNum", false);
    const Size room = get("AllItem")->getContentSize();
    card->setPosition(room.width / 2, room.height + uiScaled(10));
    const float size = count == 1 ? SingleScale : 1;
    card->SetScaleFixed(size);  // taps restore this size
    card->setScale(0.3f);
    card->setRotation(-180);
    card->run(
        Sequence::create({Together::create({MoveTo::create(Flight, places(count)[at]),
                                            RotateTo::create(Flight, 0), ScaleTo::create(Flight, size)}),
                          Call::create(bind(this, [this, at] { _itemFlyEnd(at); }))}));
}

void PetGetFrame::_itemFlyEnd(size_t at) {
    D_Canvas* card = m_cards[at];
    card->SetTouchEnable(true);
    card->Show("LvlNum", true);
    const T_HeroInfo* kind = at < m_batch.pets.size() ? kindOf(m_batch.pets[at]) : nullptr;
    if (m_batch.pets.size() == 1) m_effects.add(SingleEffect, card);
    if (kind && kind->Quality == QualityPurple)
        for (int effect : PreciousEffects) m_effects.add(effect, card);
    AudioManager::Instance()->PlayEffect(CardSound);
}

void PetGetFrame::_flyAllItemsEnd() {
    m_state = AllShown;
    _updateBottomBtns();
}

// --- The buttons at the end

void PetGetFrame::_updateBottomBtns() {
    const bool isNextReady =
        m_batch.type == FromNest && Player_Pet::Instance()->GetHatchSlotStatus(0) == HatchReady;
    enableButtons(true);
    show("BottomCanvas.ContinueBtn", isNextReady);
    show("BottomCanvas.ExitBtn", true);
    const float middle = (m_exitAt.x() + m_continueAt.x()) / 2;
    get("BottomCanvas.ExitBtn")->setPositionX(isNextReady ? m_exitAt.x() : middle);
}

void PetGetFrame::enableButtons(bool on) {
    for (const char* button : {"ContinueBtn", "ExitBtn"}) enable(std::string("BottomCanvas.") + button, on);
}

void PetGetFrame::continueClick() {
    if (Player_Pet::Instance()->GetHatchSlotStatus(0) != HatchReady) return _tryExit();
    Player_Pet::Instance()->openHatchedEgg(0);
    m_state = Idle;
}

void PetGetFrame::_tryExit() {
    m_state = Idle;
    if (!m_waiting.empty()) return _showRewardPets();
    const bool fromNest = m_batch.type == FromNest;
    Close();
    if (fromNest) PetHatcheryFrame::Instance()->Show();
}
