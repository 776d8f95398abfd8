// Payment at the Calling Bell, and the questions before it.
#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/HeroPlaces.h"
#include "Classes/Logic/Bag/ItemsHeld.h"
#include "Classes/Logic/Heroes/HeroRecruits.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Net/RecruitRecords.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/HeroManual/HeroManualFrame.h"
#include "Classes/UI/Heroes/HeroClipFrame.h"
#include "Classes/UI/Heroes/HeroFrame_Recruit.h"
#include "Classes/UI/Shop/PayAlertFrame.h"

namespace {

constexpr uint32_t TextTooFewCards = 34974, TextTooFewRibbons = 91004;

// By Draw: how many heroes come, and the questions before payment, for heroes and for items; then the
// question if the player has no room for more receipts.
constexpr int heroesOf[] = {1, 3, 10};
constexpr int questions[3][2] = {{PayRecruit, PayRecruitAsItems},
                                 {PayRecruitThree, PayRecruitThreeAsItems},
                                 {PayLottery, PayLotteryAsItems}};
constexpr int lotteryWithReceipts[] = {PayLotteryReceipts, PayLotteryReceiptsAsItems};
constexpr int fullQuestions[3][2] = {{PayRecruitFull, PayRecruitAsItemsFull},
                                     {PayRecruitThreeFull, PayRecruitThreeAsItemsFull},
                                     {PayLotteryFull, PayLotteryAsItemsFull}};

HeroRecruits& recruits() { return *playerRecruits; }

}  // namespace

void HeroFrame_Recruit::_RecruitEvt(D_Control* card) {
    if (m_lock.isTaken()) return;
    switch (m_tab) {
        case CreditTab: return recruit(card->getTag() ? DrawThree : DrawOne);
        case LotteryTab: return recruit(DrawTen);
        case LimitedTab: return recruitForCards();
        case HonorTab: return recruitForHonor();
        case ChipTab: return HeroClipFrame::Instance()->Show(this);
        case ManualTab: return HeroManualFrame::Instance()->Show(ManualAll, nullptr);
    }
}

void HeroFrame_Recruit::recruit(Draw draw) {
    const bool ten = draw == DrawTen, free = draw == DrawOne && player().IsHeroRecruitFree();
    const int price =
        ten ? int(HeroRecruits::lotteryOffer().price) : HeroRecruits::creditPrice(heroesOf[draw]);
    if (ten && !recruits().lottery.open) return say(Texts::Over);
    if (ten && HeroRecruits::lotteryTakesCards()) {
        if (itemsHeld(CallingCard) < price) return say(TextTooFewCards);
        if (_checkHeroGridNum(heroesOf[draw])) send(draw);
        return;
    }
    // If sparks are missing, the question leads to the shop, whether heroes come as items or not.
    const int question = !ten                                 ? questions[draw][0]
                         : HeroRecruits::lotteryOffer().extra ? lotteryWithReceipts[asItems()]
                                                              : questions[draw][asItems()];
    if (!free && player().GetCredit() < price)
        return PayAlertFrame::Instance()->DoPay(PayCredits, price, question,
                                                {price, int(HeroRecruits::lotteryOffer().extra)}, this);
    if (!_checkHeroGridNum(heroesOf[draw])) return;
    if (free || !asked(draw, price, ten && HeroRecruits::lotteryOffer().extra)) send(draw);
}

// Asks the player whether he wants to pay, unless he has turned the question off. Returns true if a question
// was opened.
bool HeroFrame_Recruit::asked(Draw draw, int price, bool extra) {
    const Answers& answers = m_confirmed[draw][asItems()];
    const bool receipts = draw != DrawTen || extra;
    int question = 0;
    if (receipts && !answers.full && IsPlayerResFull(Resource::Receipts, 0))
        question = fullQuestions[draw][asItems()];
    else if (!answers.plain)
        question = extra ? lotteryWithReceipts[asItems()] : questions[draw][asItems()];
    if (question)
        PayAlertFrame::Instance()->DoPay(PayCredits, price, question,
                                         {price, int(HeroRecruits::lotteryOffer().extra)}, this);
    return question != 0;
}

void HeroFrame_Recruit::Confirmed(Draw draw, bool items, bool full) {
    Answers& answers = m_confirmed[draw][items];
    answers.plain = true;
    answers.full |= full;
    if (_checkHeroGridNum(heroesOf[draw])) send(draw);
}

void HeroFrame_Recruit::send(Draw draw) {
    constexpr int recruitsInStatistics = 1000;
    const bool free = draw == DrawOne && player().IsHeroRecruitFree();
    const bool sent = m_lock.ask([draw] {
        return draw == DrawTen ? recruits().CreateHeroByHeroLottery()
                               : recruits().CreateHeroByCredit(heroesOf[draw]);
    });
    if (sent && !free && draw != DrawTen)
        PayAlertFrame::StatisticPayCredit(recruitsInStatistics, HeroRecruits::creditPrice(heroesOf[draw]));
}

void HeroFrame_Recruit::recruitForHonor() {
    const int price = recruits().honorPrice();
    if (price < 0) return say(Texts::NoMoreOfThis);
    if (int64_t(player().GetHonorPoint()) < price) return say(TextTooFewRibbons);
    if (!_checkHeroGridNum(1) || !m_lock.ask([] { return recruits().CreateHeroByHonor(1); })) return;
    if (m_view == RecruitMenu) ChangeTab(RecruitRibbons);
}

void HeroFrame_Recruit::recruitForCards() {
    if (!recruits().limited.open) return say(Texts::Over);
    if (itemsHeld(CallingCard) < HeroRecruits::limitedOffer().cardsNeeded) return say(TextTooFewCards);
    if (!_checkHeroGridNum(HeroRecruits::limitedOffer().heroes, true)) return;
    if (m_lock.ask([] { return recruits().CreateHeroByHeroMoney(); })) m_drewLimited = true;
}

bool HeroFrame_Recruit::_checkHeroGridNum(int heroes, bool limited) {
    if (asItems())
        return !(limited ? CItemMgr::Instance()->CheckLimitHeroPropsIsFull(heroes, this)
                         : CItemMgr::Instance()->CheckHeroPropsIsFull(0, heroes, this));
    return HeroPlaces::ensureFree(heroes, this, HeroPlaces::Heroes);
}

void HeroFrame_Recruit::_againClick(D_Control* button) {
    if (m_lock.isTaken()) return;
    const std::string& name = button->GetName();
    if (name == "OnceCanvs") recruit(DrawOne);
    if (name == "MultCanvs") recruit(DrawThree);
    if (name == "LotteryCanvs") recruit(DrawTen);
    if (name == "LimitCanvs") recruitForCards();
    if (name == "HonorOnceCanvs") recruitForHonor();
}

// All questions continue with `Confirmed`.
void HeroFrame_Recruit::installAnswers() {
    const auto confirm = [](int question, Draw draw, bool items, bool full) {
        PaidActions::on(question, [=](const PaidArgs&) { Instance()->Confirmed(draw, items, full); });
    };
    for (bool items : {false, true}) {
        for (Draw draw : {DrawOne, DrawThree, DrawTen}) {
            confirm(questions[draw][items], draw, items, false);
            confirm(fullQuestions[draw][items], draw, items, true);
        }
        confirm(lotteryWithReceipts[items], DrawTen, items, false);
    }
    // No screen opens these two questions.
    for (int question : {PayRecruitFour, PayRecruitFive})
        PaidActions::on(question, [](const PaidArgs&) { return false; });
}
