#include "Classes/UI/Barracks/TrainingFrame.h"

#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int UnlockedEffect = 20;
enum : uint32_t {
    TextTitle = 10016,
    TextTip = 60014,
    TextLevel = 60015,
    TextLevels = 60016,
    TextLessonTakes = 991517
};

// The panels with the time of the lesson: one over the learner's card, one on his page.
constexpr const char *CardLesson = "CanvasMain.CanvasSoldier.CanvasTopUpgrade",
                     *PageLesson = "CanvasLearn.CanvasTopUpgrade";

int learner() { return player().soldierUpgrade.soldier; }  // a kind of soldier; -1: none
bool isLessonOn() { return learner() >= 0; }
int lessonSeconds() { return int(player().soldierUpgrade.seconds); }   // until it ends
int priceToFinish() { return Player::TimeExchange(lessonSeconds()); }  // in sparks, to end it at once

}  // namespace

void TrainingFrame::_initUI() {
    FormBase::_initUI();
    m_soldierPage.attach(this);
    for (const auto& [id, kind] : soldierTables().soldiers()) {
        auto* card = optional<D_Canvas>(formatText("CanvasMain.CanvasSoldier.Soldier_%d", id));
        if (!card) continue;
        m_cards[id] = card;
        card->SetPicture("ImgSoldier", kind->Icon_s);
        onTap(card, this, [this, soldier = int(id)] { ShowSoldierInfo(soldier); });
    }
    for (const std::string lesson : {CardLesson, PageLesson})
        onClick(lesson + ".CanvasSpeed", [this] { _speedUpgrade(); });
    onClick("CanvasLearn.UpgradeBtn", [this] { _btnUpgradeSoldierClick(); });
    onClick("BackImg", [this] { showMain(); });
}

void TrainingFrame::_setText() {
    FormBase::_setText();
    setText("CanvasMain.LabelTip", TextTip);
    setText("CanvasLearn.UpgradeBtn.Label", Texts::Learn);
    m_soldierPage.setText();
}

void TrainingFrame::Show() {
    FormBase::Show();
    if (!IsShow()) return;
    showMain();
    StepManager::Instance()->CheckGuideByFormShow(Guide::Training);
}

void TrainingFrame::_doClose() {
    m_unlocked.stop();
    FormBase::_doClose();
}

void TrainingFrame::showMain() {
    m_unlocked.stop();
    m_soldier = -1;
    m_soldierPage.hide();
    show("CanvasLearn", false);
    show("CanvasMain");
    show("BackImg", false);
    SetTitle(GetTextInfo(TextTitle));
}

// --- All kinds

void TrainingFrame::_initData() {
    FormBase::_initData();
    for (auto [id, card] : m_cards) showCard(id, card);
    const auto learning = m_cards.find(learner());
    show(CardLesson, learning != m_cards.end());
    if (learning == m_cards.end()) return;
    // Places the lesson in the middle of the learner's card.
    const D_Canvas* card = learning->second;
    D_Control* lesson = get(CardLesson);
    const Size outer = card->getContentSize(), inner = lesson->getContentSize();
    lesson->setPosition(card->getPosition().x + (outer.width - inner.width) / 2,
                        card->getPosition().y + (outer.height - inner.height) / 2);
    Update(0);
}

void TrainingFrame::showCard(int soldier, D_Canvas* card) {
    const SoldierDepend* missing = missingFor(soldier);
    card->SetText("LabelName", soldierName(soldier));
    for (const char* image : {"ImgSoldier", "ImgBkg"})
        card->Find<D_Image>(image)->SetGray(isLessonOn() || missing);
    card->SetText("LabelTip", missing ? lockedText(*missing) : "");
    // Locked cards have no level.
    const bool wasLocked = !card->Find("LabelNum")->isVisible();
    card->Show("LabelNum", !missing);
    card->SetText("LabelNum", levelTextApart(player().GetSoldierLevel(uint16_t(soldier))));
    if (wasLocked && !missing) m_unlocked.add(UnlockedEffect, card->Find("ImgSoldier"));
}

void TrainingFrame::Update(float) {
    if (!IsShow() || !isLessonOn()) return;
    const int seconds = lessonSeconds(), price = priceToFinish();
    const T_SoldierLvlInfo* level = soldierLevel(learner());
    const int whole = level ? level->UpgradeTime : 0;
    for (const char* path : {CardLesson, PageLesson}) {
        auto* lesson = get<D_Canvas>(path);
        lesson->SetText("LabelTotalNum", FormateTime(seconds, FormateSeconds));
        auto* bar = lesson->Find<D_Progress>("ProUpgrade");
        bar->SetMaximum(std::max(whole, 1));
        bar->SetContentValue(std::max(whole - seconds, 0));
        lesson->SetText("CanvasSpeed.NumLabel", price ? std::to_string(price) : GetTextInfo(Texts::Free));
        lesson->Find<D_Label>("CanvasSpeed.NumLabel")->SetColor(enoughColor(player().GetCredit() >= price));
    }
}

void TrainingFrame::Refresh() {
    if (!IsShow()) return;
    m_unlocked.stop();
    _initData();
    if (m_soldier >= 0) _reflashSoldierInfo();
}

// --- One kind

void TrainingFrame::ShowSoldierInfo(int soldier) {
    if (!IsShow() || !soldierKind(soldier)) return;
    m_soldier = soldier;
    show("CanvasMain", false);
    show("CanvasLearn");
    show("BackImg");
    _reflashSoldierInfo();
}

void TrainingFrame::_reflashSoldierInfo() {
    const T_SoldierLvlInfo *now = soldierLevel(m_soldier), *next = soldierLevel(m_soldier, 1);
    const bool known = m_soldierPage.show(m_soldier, next);
    auto* learn = get<D_Canvas>("CanvasLearn");
    for (const char* part : {"TipLabel", "UpgradeBtn", "CanvasTopUpgrade"}) learn->Show(part, false);
    if (!known) return;
    SetTitle(next ? formatText(GetTextInfo(TextLevels), soldierName(m_soldier), now->Lvl, now->Lvl + 1)
                  : formatText(GetTextInfo(TextLevel), soldierName(m_soldier), now->Lvl));
    const SoldierDepend* missing = missingFor(m_soldier);
    if (learner() == m_soldier) {
        learn->Show("CanvasTopUpgrade");
        return Update(0);
    }
    if (isLessonOn() || !next || missing) {
        const std::string aboutKind = GetTextInfo(uint32_t(now->TextId));
        learn->Show("TipLabel");
        return learn->SetText("TipLabel", missing ? needsText(*missing) : aboutKind);
    }
    constexpr int units = 2;  // such as hours and minutes
    m_soldierPage.addRow(TextLessonTakes, FormateTimeTrim(now->UpgradeTime, units));
    learn->Show("UpgradeBtn");
    learn->SetText("UpgradeBtn.NumLabel", amountText(now->UpgradeMoney));
    learn->Find<D_Label>("UpgradeBtn.NumLabel")
        ->SetColor(enoughColor(player().GetMoney() >= now->UpgradeMoney));
}

void TrainingFrame::_btnUpgradeSoldierClick() {
    if (const T_SoldierLvlInfo* level = soldierLevel(m_soldier))
        PayAlertFrame::Instance()->DoPay(PayMoney, level->UpgradeMoney, PayUpgradeSoldier, {m_soldier}, this);
}

void TrainingFrame::_speedUpgrade() {
    if (!isLessonOn()) return;
    PayAlertFrame::Instance()->DoPay(PayCredits, priceToFinish(), PayFinishSoldierUpgrade, {}, this);
}
