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
    TextHighest = 60015,
    TextLevels = 60016,
    TextLocked = 60504,
    TextLessonTakes = 991517
};
const char* const countdowns[] = {"CanvasMain.CanvasSoldier.CanvasTopUpgrade",
                                  "CanvasLearn.CanvasTopUpgrade"};

int learner() { return player().soldierUpgrade.soldier; }
bool learns() { return learner() >= 0; }

}  // namespace

void TrainingFrame::_initUI() {
    FormBase::_initUI();
    m_page.attach(this);
    for (const auto& [id, kind] : soldierTables().soldiers()) {
        auto* card = optional<D_Canvas>(formatText("CanvasMain.CanvasSoldier.Soldier_%d", id));
        if (!card) continue;
        m_cards[id] = card;
        card->setTag(id);
        card->SetPicture("ImgSoldier", kind->Icon_s);
        onClick(formatText("CanvasMain.CanvasSoldier.Soldier_%d", id),
                [this, id = int(id)] { ShowSoldierInfo(id); });
    }
    for (const std::string panel : countdowns) onClick(panel + ".CanvasSpeed", [this] { _speedUpgrade(); });
    onClick("CanvasLearn.UpgradeBtn", [this] { _btnUpgradeSoldierClick(); });
    onClick("BackImg", [this] { showMain(); });
}

void TrainingFrame::_setText() {
    FormBase::_setText();
    setText("CanvasMain.LabelTip", TextTip);
    setText("CanvasLearn.UpgradeBtn.Label", Texts::Learn);
    m_page.setText();
}

void TrainingFrame::Show() {
    FormBase::Show();
    if (!IsShow()) return;
    showMain();
    StepManager::Instance()->CheckGuideByFormShow(Guide::Training);
}

void TrainingFrame::_doClose() {
    m_news.stop();
    FormBase::_doClose();
}

void TrainingFrame::showMain() {
    m_news.stop();
    m_soldier = -1;
    m_page.hide();
    show("CanvasLearn", false);
    show("CanvasMain");
    show("BackImg", false);
    SetTitle(GetTextInfo(TextTitle));
}

// --- All kinds

void TrainingFrame::_initData() {
    FormBase::_initData();
    for (auto [id, card] : m_cards) showCard(id, card);
    D_Control* panel = get(countdowns[0]);
    const auto card = m_cards.find(learner());
    panel->setVisible(card != m_cards.end());
    if (!panel->isVisible()) return;
    const Size size = panel->getContentSize(), under = card->second->getContentSize();
    panel->setPosition(card->second->getPosition().x + (under.width - size.width) / 2,
                       card->second->getPosition().y + (under.height - size.height) / 2);
    Update(0);
}

void TrainingFrame::showCard(int soldier, D_Canvas* card) {
    const SoldierDepend* missing = missingFor(soldier);
    card->SetText("LabelName", soldierName(soldier));
    for (const char* image : {"ImgSoldier", "ImgBkg"})
        card->Find<D_Image>(image)->SetGray(learns() || missing);
    card->SetText(
        "LabelTip",
        missing ? formatText(GetTextInfo(TextLocked), soldierName(missing->id), missing->level) : "");
    const bool news = !missing && !card->Find("LabelNum")->isVisible();
    card->Show("LabelNum", !missing);
    card->SetText("LabelNum", levelTextApart(player().GetSoldierLevel(uint16_t(soldier))));
    if (news) m_news.add(UnlockedEffect, card->Find("ImgSoldier"));
}

void TrainingFrame::Update(float) {
    if (!IsShow() || !learns()) return;
    const int seconds = int(player().soldierUpgrade.seconds), price = Player::TimeExchange(seconds);
    const T_SoldierLvlInfo* level = soldierLevel(learner());
    for (const std::string path : countdowns) {
        auto* panel = get<D_Canvas>(path);
        panel->SetText("LabelTotalNum", FormateTime(seconds, FormateSeconds));
        auto* bar = panel->Find<D_Progress>("ProUpgrade");
        bar->SetMaximum(level ? std::max(int(level->UpgradeTime), 1) : 1);
        bar->SetContentValue(level ? std::max(int(level->UpgradeTime) - seconds, 0) : 0);
        panel->SetText("CanvasSpeed.NumLabel", price ? std::to_string(price) : GetTextInfo(Texts::Free));
        panel->Find<D_Label>("CanvasSpeed.NumLabel")->SetColor(player().GetCredit() < price ? Red : White);
    }
}

void TrainingFrame::Refresh() {
    if (!IsShow()) return;
    m_news.stop();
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
    const bool known = m_page.show(m_soldier, next);
    auto* learn = get<D_Canvas>("CanvasLearn");
    for (const char* part : {"TipLabel", "UpgradeBtn", "CanvasTopUpgrade"}) learn->Show(part, false);
    if (!known) return;
    SetTitle(formatText(GetTextInfo(next ? TextLevels : TextHighest), soldierName(m_soldier), int(now->Lvl),
                        now->Lvl + 1));
    const SoldierDepend* missing = missingFor(m_soldier);
    if (learner() == m_soldier) {
        learn->Show("CanvasTopUpgrade");
        return Update(0);
    }
    if (learns() || !next || missing) {
        learn->Show("TipLabel");
        return learn->SetText("TipLabel", missing ? formatText(GetTextInfo(Texts::NeedsBuilding),
                                                               soldierName(missing->id), missing->level)
                                                  : GetTextInfo(uint32_t(now->TextId)));
    }
    m_page.addRow(TextLessonTakes, FormateTimeTrim(now->UpgradeTime, 2));
    learn->Show("UpgradeBtn");
    learn->SetText("UpgradeBtn.NumLabel", amountText(now->UpgradeMoney));
    learn->Find<D_Label>("UpgradeBtn.NumLabel")
        ->SetColor(player().GetMoney() < int64_t(now->UpgradeMoney) ? Red : White);
}

void TrainingFrame::_btnUpgradeSoldierClick() {
    if (const T_SoldierLvlInfo* level = soldierLevel(m_soldier))
        PayAlertFrame::Instance()->DoPay(PayMoney, int(level->UpgradeMoney), PayUpgradeSoldier, {m_soldier},
                                         this);
}

void TrainingFrame::_speedUpgrade() {
    if (learns())
        PayAlertFrame::Instance()->DoPay(PayCredits,
                                         Player::TimeExchange(int(player().soldierUpgrade.seconds)),
                                         PayFinishSoldierUpgrade, {}, this);
}
