// Payment at the Calling Bell, and the questions before it.
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/HeroPlaces.h"
#include "Classes/Logic/Heroes/HeroRecruits.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Net/RecruitRecords.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/UI/Heroes/HeroFrame_Recruit.h"
#include "Classes/UI/Shop/PayAlertFrame.h"

namespace {

// Whether receipts come with the heroes, and whether the player has room for them.
enum Receipts { NoReceipts, ReceiptsFit, ReceiptsDontFit };

constexpr bool AsHeroes = false, AsItems = true;  // how new heroes arrive

// The questions before sparks are spent.
constexpr struct {
    int question;
    RecruitDraw draw;
    bool items;
    Receipts receipts;
} questions[] = {
    {PayRecruit, DrawOne, AsHeroes, ReceiptsFit},
    {PayRecruitFull, DrawOne, AsHeroes, ReceiptsDontFit},
    {PayRecruitAsItems, DrawOne, AsItems, ReceiptsFit},
    {PayRecruitAsItemsFull, DrawOne, AsItems, ReceiptsDontFit},
    {PayRecruitThree, DrawThree, AsHeroes, ReceiptsFit},
    {PayRecruitThreeFull, DrawThree, AsHeroes, ReceiptsDontFit},
    {PayRecruitThreeAsItems, DrawThree, AsItems, ReceiptsFit},
    {PayRecruitThreeAsItemsFull, DrawThree, AsItems, ReceiptsDontFit},
    {PayLottery, DrawTen, AsHeroes, NoReceipts},
    {PayLotteryReceipts, DrawTen, AsHeroes, ReceiptsFit},
    {PayLotteryFull, DrawTen, AsHeroes, ReceiptsDontFit},
    {PayLotteryAsItems, DrawTen, AsItems, NoReceipts},
    {PayLotteryReceiptsAsItems, DrawTen, AsItems, ReceiptsFit},
    {PayLotteryAsItemsFull, DrawTen, AsItems, ReceiptsDontFit},
};

void ask(RecruitDraw draw, bool items, Receipts receipts) {
    const int price = int(recruitOffer(draw).price);
    for (const auto& row : questions)
        if (row.draw == draw && row.items == items && row.receipts == receipts)
            PayAlertFrame::Instance()->DoPay(PayCredits, price, row.question,
                                             {price, int(HeroRecruits::lotteryOffer().extra)},
                                             HeroFrame_Recruit::Instance());
}

HeroRecruits& recruits() { return *playerRecruits; }

}  // namespace

void HeroFrame_Recruit::recruit(RecruitDraw draw) {
    if (m_lock.isTaken()) return;
    const RecruitOffer offer = recruitOffer(draw);
    const bool givesReceipts = draw != DrawTen || HeroRecruits::lotteryOffer().extra;
    const Receipts receipts = givesReceipts ? ReceiptsFit : NoReceipts;
    if (offer.ended) return say(offer.ended);
    if (offer.isTooDear()) {
        if (offer.tooLittle) return say(offer.tooLittle);
        // The player has too few sparks: this question leads him to the shop. Only for the lottery, the
        // question depends on whether heroes arrive as items.
        return ask(draw, draw == DrawTen && asItems(), receipts);
    }
    if (!hasRoom(draw)) return;
    if (offer.free || offer.tooLittle) return send(draw);
    const Answers& answers = m_confirmed[draw][asItems()];
    if (givesReceipts && !answers.full && IsPlayerResFull(Resource::Receipts, 0))
        return ask(draw, asItems(), ReceiptsDontFit);
    if (answers.plain)
        send(draw);
    else
        ask(draw, asItems(), receipts);
}

void HeroFrame_Recruit::Confirmed(const Consent& consent) {
    Answers& answers = m_confirmed[consent.draw][consent.asItems];
    answers.plain = true;
    answers.full |= consent.losesReceipts;
    if (hasRoom(consent.draw)) send(consent.draw);
}

void HeroFrame_Recruit::send(RecruitDraw draw) {
    constexpr int recruitsInStatistics = 1000;
    const RecruitOffer offer = recruitOffer(draw);
    const bool sent = m_lock.ask([&] {
        switch (draw) {
            case DrawTen: return recruits().CreateHeroByHeroLottery();
            case DrawForCards: return recruits().CreateHeroByHeroMoney();
            case DrawForRibbons: return recruits().CreateHeroByHonor(offer.heroes);
            case DrawOne:
            case DrawThree: return recruits().CreateHeroByCredit(offer.heroes);
        }
        return false;
    });
    if (!sent) return;
    if (draw == DrawForCards) m_drewLimited = true;
    if (draw == DrawForRibbons && !m_results.isOpen()) showResults(draw);
    if (draw <= DrawThree && !offer.free)
        PayAlertFrame::StatisticPayCredit(recruitsInStatistics, int(offer.price));
}

bool HeroFrame_Recruit::hasRoom(RecruitDraw draw) {
    const int heroes = recruitOffer(draw).heroes;
    if (!asItems()) return HeroPlaces::ensureFree(heroes, this, HeroPlaces::Heroes);
    return !(draw == DrawForCards ? CItemMgr::Instance()->CheckLimitHeroPropsIsFull(heroes, this)
                                  : CItemMgr::Instance()->CheckHeroPropsIsFull(0, heroes, this));
}

// If the player agrees to one of the questions, `Confirmed` is called.
void HeroFrame_Recruit::installAnswers() {
    for (const auto& row : questions)
        PaidActions::on(row.question, [=](const PaidArgs&) {
            Instance()->Confirmed(
                {.draw = row.draw, .asItems = row.items, .losesReceipts = row.receipts == ReceiptsDontFit});
        });
    // No screen opens these two questions.
    for (int question : {PayRecruitFour, PayRecruitFive})
        PaidActions::on(question, [](const PaidArgs&) { return false; });
}
