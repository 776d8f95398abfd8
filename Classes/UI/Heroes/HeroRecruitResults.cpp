// Shows the new heroes: up to three on a stage, or ten on a board, and buttons for the next draw.
#include <algorithm>
#include <numeric>
#include <utility>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/ItemsHeld.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Heroes/HeroRecruits.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/effect/EffectPlayer2.h"
#include "Classes/Net/RecruitRecords.h"
#include "Classes/Platform/base/Guided.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Heroes/HeroFrame_Recruit.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Heroes/Porches.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int Precious = 2909;  // an effect that lets a picture jump
constexpr uint32_t TextNewHero = 991498;
constexpr float StandsAfter = 0.8f;  // seconds until the player sees which hero it is

// The hero as he is shown: some new heroes wear a skin.
const T_HeroInfo* shownHero(uint16_t kind) {
    const int32_t changed = heroSkinTables().GetHeroSkinChangeId(kind);
    return heroTables().GetHeroInfo(changed > 0 ? uint16_t(changed) : kind);
}

}  // namespace

// --- The buttons

void HeroFrame_Recruit::showPrice(D_Canvas* button, int64_t price, int64_t owned) {
    button->Find<D_Label>("NumLabel")->SetText(std::to_string(price));
    button->Find<D_Label>("NumLabel")->SetColor(owned < price ? Red : White);
    button->Find<D_Image>("BkImg")->SetGray(owned < price);
    button->SetTouchEnable(owned >= price);
}

// Shows the buttons of the open view only.
void HeroFrame_Recruit::showButtons() {
    showSparkButtons(*m_results->Find<D_Canvas>("RecruitCanvs.CashCanvs"));
    showCardButton(*m_results->Find<D_Canvas>("RecruitCanvs.CashCanvs.LimitCanvs"));
    showRibbonButton(*m_results->Find<D_Canvas>("RecruitCanvs.HonorCanvs"));
    m_results->Show("HonorCanvs", m_view == RecruitRibbons);
    showBoardButton(*m_board->Find<D_Canvas>("LotteryCanvs"));
}

void HeroFrame_Recruit::showSparkButtons(D_Canvas& buttons) {
    const Player& player = *GetMainPlayer();
    auto *once = buttons.Find<D_Canvas>("OnceCanvs"), *three = buttons.Find<D_Canvas>("MultCanvs");
    // While a guide runs, these buttons wouldn't work.
    const bool again = m_view == RecruitCredit && !StepManager::Instance()->IsRunning();
    once->setVisible(again);
    three->setVisible(again);
    const bool free = player.IsHeroRecruitFree();
    const int one = HeroRecruits::creditPrice(1);
    showPrice(once, one, free ? one : player.GetCredit());
    once->Show("NumLabel", !free);
    once->Show("CashImg", !free);
    once->Show("FreeLabel", free);
    showPrice(three, HeroRecruits::creditPrice(3), player.GetCredit());
    once->SetText("TimesLabel", TextRingOnce);
    three->SetText("TimesLabel", TextRingThreeTimes);
}

void HeroFrame_Recruit::showCardButton(D_Canvas& button) {
    const auto offer = HeroRecruits::limitedOffer();
    button.setVisible(m_view == RecruitCards);
    showPrice(&button, offer.cardsNeeded, itemsHeld(CallingCard));
    button.SetText("TimesLabel", timesText(offer.heroes));
}

void HeroFrame_Recruit::showRibbonButton(D_Canvas& canvas) {
    constexpr uint32_t textNextPrice = 91002;
    canvas.setVisible(m_view == RecruitRibbons);
    auto* button = canvas.Find<D_Canvas>("HonorOnceCanvs");
    const int price = playerRecruits->honorPrice(), next = playerRecruits->honorPrice(1);
    showPrice(button, price < 0 ? heroCampTables().GetHeroDrawMaxHonor() : price,
              GetMainPlayer()->GetHonorPoint());
    if (price < 0) {
        button->Find<D_Image>("BkImg")->SetGray(true);
        button->Find<D_Label>("NumLabel")->SetColor(White);
    }
    button->SetTouchEnable(true);  // always enabled, since a tap tells the player what is missing
    canvas.SetText("HonorTipCanvs.TipLabel",
                   next > price ? formatText(GetTextInfo(textNextPrice), next) : "");
}

void HeroFrame_Recruit::showBoardButton(D_Canvas& button) {
    const bool takesCards = HeroRecruits::lotteryTakesCards();
    showPrice(&button, HeroRecruits::lotteryOffer().price,
              takesCards ? itemsHeld(CallingCard) : GetMainPlayer()->GetCredit());
    button.SetPicture("CashImg", takesCards ? "ui/res/hero_money.png" : "ui/res/cash.png.pvr.ccz");
    button.SetText("TimesLabel", "x10");
}

void HeroFrame_Recruit::refreshButtons() {
    if (IsShow() && !m_lock.isTaken()) m_view == RecruitMenu ? _updateRecruitMenuImg() : showButtons();
}

// --- The stage on which the new heroes appear

void HeroFrame_Recruit::emptyCards() {
    m_results->stopActions();
    m_results->Show("RecruitCanvs", true);
    m_results->Show("PorchCanvs", false);
    auto* light = m_results->Find<D_Image>("Light");
    light->stopActions();
    light->setOpacity(0);
    for (D_Canvas* card : m_heroes) {
        card->stopActions();
        card->setVisible(card == m_heroes[1]);
        card->Find<D_Image>("BkImg")->SetImage("ui/res/soldier/soldier_img_bk.png");
        for (const char* part : {"HeroImg", "TitleCanvs", "NewCanvs", "SoulStoneCanvs"})
            card->Find(part)->setVisible(false);
    }
}

void HeroFrame_Recruit::showHero(size_t place, const NewHero& hero) {
    const T_HeroInfo* kind = shownHero(hero.kind);
    if (!kind) return;
    D_Canvas* card = m_heroes[place];
    card->setVisible(true);
    card->Find<D_Image>("BkImg")->SetImage(GetHeroStageLightResourse(kind->Quality, kind->Awake));
    card->Find<D_Label>("TitleCanvs.NameLabel")->SetTextId(uint32_t(kind->NameID));
    card->Find<D_Image>("TitleCanvs.CareerImg")->ClearImage();
    card->run(
        Sequence::create({Delay::create(StandsAfter), Call::create(bind(card, [card, fresh = !hero.chips] {
                              card->Show("TitleCanvs", true);
                              card->Show("NewCanvs", fresh);
                          }))}));
    auto* light = m_results->Find<D_Image>("Light");
    if (!light->getOpacity())
        light->run(Sequence::create({Delay::create(StandsAfter / 2), FadeIn::create(0.4f)}));
    card->Find<D_Image>("NewCanvs.Img")->SetImage(GetHeroFlagResource(kind->Quality));
    card->Find<D_Label>("NewCanvs.Label")->SetTextId(TextNewHero);
    card->Find("SoulStoneCanvs")->setVisible(hero.chips > 0);
    card->Find<D_Label>("SoulStoneCanvs.Label")->SetText(timesText(hero.chips));
    play(kind->Quality + 2, card);
    if (kind->Quality == QualityPurple && !kind->UnFight) play(27, card);

    auto* figure = card->Find<D_Image>("HeroImg");
    figure->stopActions();
    figure->setVisible(true);
    figure->SetImage(kind->Icon_a);
    figure->setAnchor({0.5f, 0});
    figure->setScale(0.2f);
    figure->setOpacity(0);
    constexpr float wait = 0.2f;
    figure->run(Sequence::create({Delay::create(wait), ScaleTo::create(0.3f, 1, 1)}));
    figure->run(Sequence::create({Delay::create(wait), FadeIn::create(0.8f)}));
}

// Shows new heroes: a single one in the middle, several one after the other, the most precious last.
void HeroFrame_Recruit::showHeroes(const std::vector<NewHero>& heroes) {
    emptyCards();
    const bool anyFights = std::ranges::any_of(heroes, [](const NewHero& hero) {
        const T_HeroInfo* kind = heroTables().GetHeroInfo(hero.kind);
        return kind && !kind->UnFight;
    });
    // The first guides lead to a porch without this button.
    const bool porch = anyFights && !GetMainPlayer()->heroesAsItems && !isGuided() && Porches::haveRoom();
    constexpr float apart = 0.9f;
    const size_t shown = std::min(heroes.size(), m_heroes.size());
    // The buttons appear once all heroes are shown.
    m_results->Show("RecruitCanvs", false);
    m_results->run(
        Sequence::create({Delay::create(StandsAfter + apart * float(std::max<size_t>(shown, 1) - 1)),
                          Call::create(bind(m_results, [this, porch] {
                              m_results->Show("RecruitCanvs", true);
                              m_results->Show("PorchCanvs", porch);
                          }))}));
    if (heroes.size() == 1) return showHero(1, heroes[0]);
    std::vector<size_t> places(shown);
    std::iota(places.begin(), places.end(), 0);
    std::ranges::stable_sort(places, {}, [&](size_t place) {
        const T_HeroInfo* kind = shownHero(heroes[place].kind);
        return kind ? kind->Quality : 0;
    });
    float wait = 0;
    for (size_t place : places) {
        m_heroes[place]->setVisible(true);
        m_heroes[place]->run(Sequence::create(
            {Delay::create(std::exchange(wait, wait + apart)),
             Call::create(bind(this, [=, this, hero = heroes[place]] { showHero(place, hero); }))}));
    }
}

void HeroFrame_Recruit::RespRecruitHero(const std::vector<NewHero>& heroes) {
    m_lock.release();
    if (!IsShow()) return;
    ChangeTab(m_view == RecruitRibbons ? RecruitRibbons : RecruitCredit);
    showHeroes(heroes);
}

void HeroFrame_Recruit::GuideRecruitHero() {
    constexpr uint16_t everyonesFirst = 211;
    constexpr int fanfare = 8;
    if (!IsShow() || !GetMainPlayer()->IsHaveHeroByBaseID(everyonesFirst)) return;
    ChangeTab(RecruitCredit);
    showHeroes({{everyonesFirst}});
    AudioManager::Instance()->PlayEffect(fanfare);
}

void HeroFrame_Recruit::RespHeroACGet(const std::vector<NewHero>& heroes) {
    m_lock.release();
    if (!IsShow()) return;
    ChangeTab(RecruitCards);
    const bool single = HeroRecruits::limitedOffer().heroes == 1;
    showHeroes(single && heroes.size() > 1 ? std::vector{heroes.front()} : heroes);
}

// --- The board, which shows up to ten new heroes at once

void HeroFrame_Recruit::RespHeroLotteryGet(const std::vector<NewHero>& heroes) {
    m_lock.release();
    if (!IsShow()) return;
    ChangeTab(RecruitBoard);
    m_board->markAsNew();
    play(241, m_board);
    constexpr int rows = 5, perRow = 2;
    m_tiles->Build(rows);
    for (int i = 0; i < rows * perRow; ++i) {
        auto* tile = m_tiles->Data(i / perRow)->Find<D_Canvas>("HeroCanvs_" + std::to_string(i % perRow + 1));
        const T_HeroInfo* kind = size_t(i) < heroes.size() ? shownHero(heroes[size_t(i)].kind) : nullptr;
        tile->setVisible(kind);
        if (!kind) continue;
        tile->setTag(kind->Id);
        tile->Find<D_Label>("LvlLabel")->SetTextId(uint32_t(kind->NameID));
        tile->Find<D_Image>("IconImg")->SetImage(kind->Icon_s);
        play(kind->Quality + 237, tile);
        if (kind->Quality != QualityPurple) continue;
        play(240, tile);
        EffectPlayer2::GetInstance()->Play(tile->Find("IconImg"), Precious, 0);
    }
}

// --- Effects

void HeroFrame_Recruit::play(int effect, D_Control* control) { m_effects.add(effect, control); }
void HeroFrame_Recruit::ClearLotteryEffect() {
    m_effects.stop();
    for (int i = 0; i < m_tiles->Count(); ++i)
        for (const char* tile : {"HeroCanvs_1.IconImg", "HeroCanvs_2.IconImg"}) {
            D_Control* picture = m_tiles->Data(i)->Find(tile);
            EffectPlayer2::GetInstance()->Stop(picture);
            picture->setScale(1);
        }
}
