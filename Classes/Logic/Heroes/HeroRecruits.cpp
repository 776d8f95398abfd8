#include "Classes/Logic/Heroes/HeroRecruits.h"

#include <algorithm>
#include <span>
#include <vector>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/ItemNews.h"
#include "Classes/Logic/Bag/ItemsHeld.h"
#include "Classes/Logic/Heroes/HeroManual.h"
#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/RecruitRecords.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/ScreenTabs.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "engine/base/FormatText.h"

PerAccount<HeroRecruits> playerRecruits{PlayerHub::Clear::HeroRecruits};

namespace {

enum : uint32_t { TextNeedsCallingCards = 34974, TextBoughtPlace = 42006 };

// The record of a hero of level 1.
MSG_RESP_HEROINFO_TEMPEX newcomer(uint32_t id, uint32_t kind, uint16_t talent) {
    return {.talent = talent, .kind = uint16_t(kind), .id = uint8_t(id)};
}

// Says that the bag has no room for more heroes as items.
void sayNoRoom() { say(engine::formatText(GetTextInfo(Texts::CantCarryMore), GetTextInfo(Texts::Heroes))); }

// Updates the bubble above the Calling Bell.
void updateAltar() {
    if (Building* altar = player().GetHeroAltar())
        SceneManager::GetInstance()->GetSelfScene()->SetBuildingGainres(altar);
}

void setNextFree(int32_t seconds) { player().SetHeroRecruitFreeTime(uint32_t(std::max(seconds, 0))); }

// Adds the heroes to the player's, and returns them for the screen.
std::vector<NewHero> welcome(std::span<const MSG_RESP_HEROINFO_TEMPEX> records) {
    std::vector<NewHero> heroes;
    for (const MSG_RESP_HEROINFO_TEMPEX& record : records)
        if (const Hero* hero = player().SetHeroListData(record)) heroes.push_back({hero->GetBaseID()});
    player()._reFlashCanPromotion();
    return heroes;
}

// Shows the player whom he has drawn, and plays a sound.
void present(HeroNews::Draw draw, const std::vector<NewHero>& heroes) {
    HeroNews::came(draw, heroes);
    AudioManager::Instance()->PlayEffect(HeroCameSound);
}

// --- Single and triple draws

void RespCreateHero(const MSG_RESP_CREATEHERO& m) {
    if (m.result != m.Came) return HeroNews::recruitAnswered();
    if (m.draw == DrawnForHonor) ++playerRecruits->honorRecruits;
    if (m.draw == DrawnFree) {
        setNextFree(m.nextFree);
        updateAltar();
    }
    present(HeroNews::Draw::Recruit, welcome(Message::entries(m.heroes, m.count)));
}

// Handles recruitments for which the player gets items in place of heroes. The items arrive in another
// message.
void RespCreateHeroEx(const MSG_RESP_CREATEHEROEX& m) {
    if (m.draw == DrawnFree) setNextFree(m.nextFree);  // also if the draw was refused
    if (m.result == m.BagFull) sayNoRoom();
    if (m.result != m.Came) return HeroNews::recruitAnswered();
    if (m.draw == DrawnForHonor) ++playerRecruits->honorRecruits;
    updateAltar();
    std::vector<NewHero> heroes;
    for (const auto& hero : Message::entries(m.heroes, m.count)) heroes.push_back({knownHero(hero.kind)});
    present(HeroNews::Draw::Recruit, heroes);
}

// --- Heroes for keepsakes

void RespExchangeHeroChip(const MSG_RESP_EXCHANGEHEROCHIP& m) {
    player().SetHeroListData(newcomer(m.id, m.kind, m.talent));
    HeroNews::swapAnswered();
}

void RespExchangeHeroChipBatch(const MSG_RESP_EXCHANGEHEROCHIPEX2& m) {
    for (const auto& hero : Message::entries(m.heroes, m.count))
        player().SetHeroListData(newcomer(hero.id, hero.kind, hero.talent));
    if (m.done == 1) say(Texts::GoodSwap);
    if (m.count > 0) HeroNews::swapAnswered();
}

void RespExchangeHeroChipEx(const MSG_RESP_EXCHANGEHEROCHIPEX& m) {
    if (m.result == m.Came) say(Texts::GoodSwap);
    if (m.result == m.BagFull) sayNoRoom();
    HeroNews::swapAnswered();
}

void RespTakeHero(const MSG_RESP_TAKEHERO& m) { player().SetHeroListData(newcomer(m.id, m.kind, m.talent)); }

// --- The Calling Bell's two special offers

// Shows the player why he gets no hero.
template <class Record>
void refuseDraw(typename Record::Result result) {
    switch (result) {
        case Record::Came: return;
        case Record::Over: say(Texts::Over); return RequestHeroACInfo();
        case Record::TooFewCards: return say(TextNeedsCallingCards);
        case Record::NoPlace: return Alerts::ask(AlertNoHeroPlace);
        case Record::BagFull: return say(Texts::BagFull);
    }
    say(Texts::NotNow);
}

// Handles the answers to draws from both offers. They have the same fields at different positions.
template <class Record>
void respDraw(const Record& m, HeroRecruits::Offer& offer, HeroNews::Draw draw) {
    HeroNews::recruitAnswered();
    if (m.result != Record::Came) return refuseDraw<Record>(typename Record::Result(m.result));
    offer.seconds = float(std::max(m.seconds, 0));
    std::vector<NewHero> heroes = welcome(Message::entries(m.heroes, m.count));
    for (const AC_Reward_Info& reward : m.rewards) {
        // For a keepsake, the screen shows its hero.
        const T_HeroInfo* row =
            reward.kind == AC_Reward_Info::Item ? GetItemMatchHeroDBInfo(reward.id) : nullptr;
        if (row) heroes.push_back({row->Id});
        if (reward.kind == AC_Reward_Info::HeroChips) heroes.push_back({knownHero(reward.id), reward.amount});
    }
    present(draw, heroes);
}

// Called when the server has sent the state of an offer.
void announce(HeroRecruits::Offer& offer, int32_t seconds, bool closed) {
    offer.open = !closed;
    offer.seconds = float(std::max(seconds, 0));
    if (offer.open && offer.mark == HeroRecruits::Offer::NotSeen) offer.mark = HeroRecruits::Offer::Marked;
    // The server may close the offer before its time is over.
    if (closed && offer.mark == HeroRecruits::Offer::Marked) offer.mark = HeroRecruits::Offer::Quiet;
    updateAltar();
    HeroNews::offersChanged();
}

bool recruit(E_HeroRecruit payment, int count) {
    return (HeroRecruits::asItems() ? RequestCreateHeroEx : RequestCreateHero)(payment, uint8_t(count));
}

}  // namespace

// --- Requests

bool HeroRecruits::asItems() { return player().heroesAsItems != 0; }

bool HeroRecruits::CreateHeroByCredit(int count) {
    const bool free = player().IsHeroRecruitFree() && count == 1;
    return recruit(free ? RecruitFree : RecruitCredits, count);
}
bool HeroRecruits::CreateHeroByHonor(int count) { return recruit(RecruitHonor, count); }
void HeroRecruits::CreateHeroByHeroClip(uint16_t kind) {
    (asItems() ? RequestExchangeHeroChipEx : RequestExchangeHeroChip)(kind);
}
void HeroRecruits::CreateBatchHeroByHeroClip(uint16_t kind, int count) {
    RequestBatchExchangeHeroChip(asItems(), kind, count);
}
bool HeroRecruits::CreateHeroByHeroMoney() { return RequestHeroACGet(DrawLimited, asItems()); }
bool HeroRecruits::CreateHeroByHeroLottery() { return RequestHeroACGet(DrawLottery, asItems()); }

// --- Prices

int HeroRecruits::creditPrice(int heroes) { return heroes * heroTables().heroHeader().NeedCash; }
int HeroRecruits::honorPrice(int further) const {
    return heroCampTables().GetHeroDrawHonor(int32_t(honorRecruits) + 1 + further);
}

// --- The Calling Bell's two special offers

MSG_RESP_HEROAC_INFO HeroRecruits::limitedOffer() { return player().GetReply<MSG_RESP_HEROAC_INFO>(); }
MSG_RESP_HEROLOTTERY_INFO HeroRecruits::lotteryOffer() {
    return player().GetReply<MSG_RESP_HEROLOTTERY_INFO>();
}
bool HeroRecruits::lotteryTakesCards() { return lotteryOffer().currency == MSG_RESP_HEROLOTTERY_INFO::Cards; }

void HeroRecruits::CheckLimitedRecruit(int callingCards) {
    const auto offer = limitedOffer();
    // `cardsNeeded` is 0 until the offer has arrived.
    if (offer.cardsNeeded && !offer.closed && callingCards >= offer.cardsNeeded) limited.mark = Offer::Marked;
}

void HeroRecruits::update(float seconds) {
    bool closed = false;
    for (Offer* offer : {&limited, &lottery}) {
        if (offer->seconds <= 0) continue;
        offer->seconds -= seconds;
        if (offer->seconds > 0) continue;
        offer->close();
        closed = true;
    }
    if (closed) {
        updateAltar();
        HeroNews::offersChanged();
    }
}

void Player::_heroRecruitTimeUpdate(float seconds) {
    if (countDown(m_recruitFreeTime, seconds)) updateAltar();
    playerRecruits->update(seconds);
}

void InstallHeroRecruits() {
    Messages::on<MSG_RESP_CREATEHERO>(RespCreateHero);
    Messages::on<MSG_RESP_CREATEHEROEX>(RespCreateHeroEx);
    Messages::on<MSG_RESP_EXCHANGEHEROCHIP>(RespExchangeHeroChip);
    Messages::on<MSG_RESP_EXCHANGEHEROCHIPEX2>(RespExchangeHeroChipBatch);
    Messages::on<MSG_RESP_EXCHANGEHEROCHIPEX>(RespExchangeHeroChipEx);
    Messages::on<MSG_RESP_TAKEHERO>(RespTakeHero);
    Messages::on<MSG_RESP_ADDHEROGRID>([](auto& message) {
        say(TextBoughtPlace);
        player().SetUnlockedHeroGridNum(message.places);
        HeroNews::placeBought();
    });

    HeroRecruits* recruits = &*playerRecruits;  // stays the same object when another account logs in
    ItemNews::callingCards.listen([=](int cards) { recruits->CheckLimitedRecruit(cards); });
    Messages::on<MSG_RESP_HEROAC_INFO>([=](auto& m) {
        player().KeepReply(m);
        recruits->CheckLimitedRecruit(itemsHeld(CallingCard));
        announce(recruits->limited, m.seconds, m.closed);
    });
    Messages::on<MSG_RESP_HEROLOTTERY_INFO>([=](auto& m) {
        player().KeepReply(m);
        announce(recruits->lottery, m.seconds, m.closed);
    });
    Messages::on<MSG_RESP_HEROAC_GET>(
        [=](auto& m) { respDraw(m, recruits->limited, HeroNews::Draw::Limited); });
    Messages::on<MSG_RESP_HEROLOTTERY_GET>(
        [=](auto& m) { respDraw(m, recruits->lottery, HeroNews::Draw::Lottery); });

    const auto open = [](RecruitTab tab) {
        return [=](Building*) { Screens::show("HeroFrame_Recruit", {.tab = tab}); };
    };
    const auto marked = [](const HeroRecruits::Offer& offer) {
        return [&offer] { return offer.mark == HeroRecruits::Offer::Marked; };
    };
    HomeNews::on(News::Recruit, {[] { return player().IsHeroRecruitFree(); }, open(CreditTab)});
    HomeNews::on(News::LimitedRecruit, {marked(recruits->limited), open(LimitedTab)});
    HomeNews::on(News::RecruitLottery, {marked(recruits->lottery), open(LotteryTab)});
    PaidActions::on(PayHeroFromChips, {.run = [=](uint16_t hero) { recruits->CreateHeroByHeroClip(hero); },
                                       .question = exchangeQuestion});
}
