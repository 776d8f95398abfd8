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

// The questions before sparks are spent, and when each is asked.
constexpr struct {
    int question;  // an `E_PayAlertType`
    RecruitDraw draw;
    bool asItems;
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

void ask(RecruitDraw draw, bool asItems, Receipts receipts) {
    const int price = int(recruitOffer(draw).price);
    // Only the lottery's questions name this number.
    const int lotteryReceipts = HeroRecruits::lotteryOffer().extra;
    for (const auto& row : questions)
        if (row.draw == draw && row.asItems == asItems && row.receipts == receipts)
            PayAlertFrame::Instance()->DoPay(PayCredits, price, row.question, {price, lotteryReceipts},
                                             HeroFrame_Recruit::Instance());
}

HeroRecruits& recruits() { return *playerRecruits; }

}  // namespace

void HeroFrame_Recruit::recruit(RecruitDraw draw) {
    if (m_lock.isTaken()) return;
    const RecruitOffer offer = recruitOffer(draw);
    if (offer.ended) return say(offer.ended);
    // Of the draws for sparks, only the lottery may come without receipts.
    const bool givesReceipts = draw != DrawTen || HeroRecruits::lotteryOffer().extra;
    const Receipts receipts = givesReceipts ? ReceiptsFit : NoReceipts;
    if (offer.isTooDear()) {
        if (!offer.takesSparks()) return say(offer.tooLittle);
        // The player has too few sparks: this question leads him to the shop. Only for the lottery, the
        // question depends on whether heroes arrive as items.
        return ask(draw, draw == DrawTen && asItems(), receipts);
    }
    if (!hasRoom(draw)) return;
    if (offer.free || !offer.takesSparks()) return send(draw);
    const Agreed agreed = m_agreed[{draw, asItems()}];
    if (givesReceipts && !agreed.toLoseReceipts && IsPlayerResFull(Resource::Receipts, 0))
        return ask(draw, asItems(), ReceiptsDontFit);
    if (agreed.toPay)
        send(draw);
    else
        ask(draw, asItems(), receipts);
}

void HeroFrame_Recruit::Confirmed(const Consent& consent) {
    Agreed& agreed = m_agreed[{consent.draw, consent.asItems}];
    agreed.toPay = true;
    if (consent.losesReceipts) agreed.toLoseReceipts = true;
    if (hasRoom(consent.draw)) send(consent.draw);
}

void HeroFrame_Recruit::send(RecruitDraw draw) {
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
    // By the open page, `RespRecruitHero` sees that the new hero was drawn for ribbons.
    if (draw == DrawForRibbons && !m_results.isOpen()) showResults(draw);
    constexpr int recruitsInStatistics = 1000;
    if (isUsual(draw) && !offer.free)
        PayAlertFrame::StatisticPayCredit(recruitsInStatistics, int(offer.price));
}

bool HeroFrame_Recruit::hasRoom(RecruitDraw draw) {
    const int heroes = recruitOffer(draw).heroes;
    if (!asItems()) return HeroPlaces::ensureFree(heroes, this, HeroPlaces::Heroes);
    if (draw == DrawForCards) return !CItemMgr::Instance()->CheckLimitHeroPropsIsFull(heroes, this);
    constexpr int anyHero = 0;
    return !CItemMgr::Instance()->CheckHeroPropsIsFull(anyHero, heroes, this);
}

void HeroFrame_Recruit::installAnswers() {
    for (const auto& row : questions)
        PaidActions::on(row.question, [=](const PaidArgs&) {
            Instance()->Confirmed(
                {.draw = row.draw, .asItems = row.asItems, .losesReceipts = row.receipts == ReceiptsDontFit});
        });
    // No screen asks these two questions. They get a function so that they don't count as missing.
    for (int question : {PayRecruitFour, PayRecruitFive})
        PaidActions::on(question, [](const PaidArgs&) { return false; });
}
