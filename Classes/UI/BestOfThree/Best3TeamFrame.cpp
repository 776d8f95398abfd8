/*
 * Lets the player edit the line-ups on the carousel, or hand out the rounds to them before a
 * match. `_formatTeamLineUp` copies the model's line-ups into `m_teams` and `m_saved`; the grids
 * then edit `m_teams` in place, and the difference between the two copies decides whether there is
 * something to save. `_commitLineup` writes `m_teams` back to the model and to the server. On the
 * other tab, taps fill `m_order`, and `attack` passes it to the model. From then on
 * `m_matchRequested` is set, until `resetOrder` or `Close` clears it.
 */
#include "Classes/UI/BestOfThree/Best3TeamFrame.h"

#include <algorithm>
#include <set>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/BestOfThree/BestOfThree.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t { TextOrder = 34482, TextEachNeedsHero = 34483 };
constexpr int LightEffect = 66, NumberEffects[] = {36, 37};
constexpr int ReadyAction = 30;      // the animation of a card's heroes when it gets its round
constexpr float FrontAngle = -90;    // of the carousel, in degrees
constexpr float OrderScale = 0.62f;  // of the cards while the player chooses their order
constexpr float OrderDelay = 0.15f;  // seconds before a card gets its round by itself
const std::string Carousel = "HeroTeamListCanvas", EditButtons = "SettingCanvas.BtnCanvas.",
                  OrderButtons = "OrderCanvas.BtnCanvas.";

constexpr bool AtOnce = false;  // without an animation

BestOfThree& model() { return *BestOfThree::Instance(); }
// The button over a card, with its number and power.
std::string orderCard(size_t card) { return formatText("OrderCanvas.Team%dCanvas", int(card) + 1); }

void hideBuildingButtons() {
    if (GameFrame* city = GameFrame::Instance()) city->bar().hide(AtOnce);
}

}  // namespace

// --- The window

void Best3TeamFrame::Show(E_Best3TeamFrameTab tab, FormBase* caller, int64_t opponent) {
    // These are set before the window opens, since `_changeTab`, which `_initData` calls, chooses
    // the tab by `m_tab`.
    m_tab = tab;
    m_caller = caller;
    m_opponent = opponent;
    openOrUpdate();
    StepManager* guides = StepManager::Instance();
    guides->Pause();
    // Asked only after the window has opened: the guide begins only if `Screens::isShown` finds
    // this window.
    if (tab == Lineups) guides->CheckGuideByFormShow(Guide::Best3Team);
}

void Best3TeamFrame::_initUI() {
    FormBase::_initUI();
    attachCards();
    attachHeroes();
    m_guardian.attach(get("SettingCanvas.CanvasProtector"));
    // The ring itself reports only turns that begin with a drag, so these buttons report theirs.
    onClick("SettingCanvas.BtnLeftRotate", [this] {
        m_ring->AnticlockwiseRotate();
        roundViewStartRotate();
    });
    onClick("SettingCanvas.BtnRightRotate", [this] {
        m_ring->ClockwiseRotate();
        roundViewStartRotate();
    });
    onClick(EditButtons + "BtnSave", [this] { SaveFormation(); });
    // Clears only the working copy in `m_teams`. The saved line-ups stay as they are until the
    // player saves.
    onClick(EditButtons + "BtnReset", [this] { m_grids[front()].clearAll(); });
    onClick(EditButtons + "BtnClearCell", [this] { m_grids[front()].clearCell(); });
    onClick(OrderButtons + "BtnReset", [this] { resetOrder(); });
    onClick(OrderButtons + "BtnAttack", [this] { startMatch(); });
}

// Builds one card for each round from the template `TeamCanvas`, which is itself hidden, and ties
// each card to the grid and the order button with the same index.
void Best3TeamFrame::attachCards() {
    auto* place = get<D_Canvas>(Carousel);
    m_ring = Ptr<RoundMoveCanvas>::adopt(
        new RoundMoveCanvas(float(place->Width()), float(place->Height()), FrontAngle));
    place->Append(m_ring.get(), "TeamRound");
    m_ring->SetTouchEnable(true);
    m_ring->SetRoundCanvas(get(Carousel + ".RingCanvas"));
    m_ring->SetTemplate(get<D_Canvas>(Carousel + ".TeamCanvas"));
    show(Carousel + ".TeamCanvas", false);
    m_ring->SetDelegate(this);
    for (size_t i = 0; i < m_cards.size(); ++i) {
        // True only for the last card: with three cards, `Append` gets false, false, true.
        const bool isLast = i + 1 == m_cards.size();
        auto* card = dynamic_cast<D_Canvas*>(m_ring->Append(isLast));
        // If the layout lacks parts of the carousel, `Find` returns an empty canvas.
        m_cards[i] = card ? card : m_ring->Find<D_Canvas>("Card" + std::to_string(i));
        // `front` reads this tag to learn which line-up is in front, so it must equal the index in
        // `m_cards`, `m_grids` and `m_teams`.
        m_cards[i]->setTag(int(i));
        m_cards[i]->setVisible(true);
        m_grids[i].attach(this, m_cards[i]->Find<D_Canvas>("CellCanvas"), [this] { showFront(); });
        // If the front line-up is full, the chosen hero isn't placed, but stays chosen.
        m_grids[i].chosen = [this] { return isFull() ? 0 : std::exchange(m_chosen, 0); };
        m_grids[i].selected = [this] { _refreshListBoxHero(); };
        onClick(orderCard(i), [this, i] { tapOrder(i); });
    }
}

void Best3TeamFrame::attachHeroes() {
    m_heroes.attach(
        this,
        {.list = "SettingCanvas.ListBoxHero",
         .filter = "SettingCanvas.FilterCanvs.FilterBtn",
         .cell = "ItemCanvas",
         .names = {.icon = "ImgSoldier", .background = "ImgBkg", .level = "LabelNum", .stars = "StarCanvs"}});
    // Either a hero in the list or a cell of the grid is selected, so choosing a hero deselects
    // the cell. The hero waits in `m_chosen` until the front grid takes him through its `chosen`
    // callback, which also sets `m_chosen` back to 0.
    m_heroes.onTap([this](uint32_t hero) {
        m_chosen = hero;
        m_grids[front()].deselect();
        _refreshListBoxHero();
    });
    // New cells carry neither the mark nor the grey state yet, so the choice is dropped and the
    // cells are updated again.
    m_heroes.onBuilt([this] {
        m_chosen = 0;
        _refreshListBoxHero();
    });
}

void Best3TeamFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Lineup));
    setText(EditButtons + "BtnSave.Label", Texts::Save);
    setText(EditButtons + "BtnClearCell.Label", Texts::Clear);
    setText(EditButtons + "BtnReset.Label", Texts::ClearAll);
    setText(OrderButtons + "BtnReset.Label", Texts::ClearAll);
    setText(OrderButtons + "BtnAttack.Label", Texts::Fight);
    setText("CanvasTop.LabelOrderTip", TextOrder);
}

void Best3TeamFrame::_initData() {
    FormBase::_initData();
    if (Screens::isShown("InvitationNotifysFrame")) Screens::close("InvitationNotifysFrame", false);
    hideBuildingButtons();
    m_light.play(LightEffect, get("Bkg"));
    // Must come before `_formatTeamLineUp`, which reads the line-ups that this call may change.
    model().MakeBest3LineupValid();
    _formatTeamLineUp();
    _changeTab();
}

void Best3TeamFrame::Refresh() {
    if (!IsShow()) return;
    // The answer to a save may arrive after the player has placed other heroes.
    const HeroLineups edited = m_teams, saved = m_saved;
    _formatTeamLineUp();
    // If the saved line-ups are the same as before, the player's edits are put back. After a save
    // this is the usual case, because `_commitLineup` has already set `m_saved`. The grids point
    // into `m_teams` and needn't be redrawn, since its content is what it was. Otherwise
    // `_changeTab` shows the new state; on the order tab it ends in `resetOrder`, which also
    // unlocks the buttons after a refused match.
    if (m_saved == saved && !m_matchRequested)
        m_teams = edited;
    else
        _changeTab();
}

// If the player has no battle request any more while this window still waits for its match, no
// match will follow, so the order is released.
void Best3TeamFrame::Update() {
    if (m_matchRequested && IsShow() && !GetMainPlayer()->GetBattleRequest()) resetOrder();
}

void Best3TeamFrame::_formatTeamLineUp() {
    m_teams = {};
    for (size_t i = 0; i < m_teams.size(); ++i) {
        const Best3Lineup& lineup = model().lineups()[i];
        // Positions count from 1 and cells from 0: position 5 goes to cell 4. Heroes without a
        // position are skipped, since the unsigned subtraction would turn 0 into a huge index.
        for (const Best3Hero& hero : Message::entries(lineup.heroes, lineup.count))
            if (hero.hasPosition()) m_teams[i][hero.position - 1u] = hero.id;
    }
    m_saved = m_teams;
}

void Best3TeamFrame::_changeTab() {
    const bool edits = m_tab == Lineups;
    show("SettingCanvas", edits);
    show("OrderCanvas", !edits);
    show("CanvasTop.LabelOrderTip", !edits);
    show("CanvasTop.Power", edits);
    m_ring->SetTouchEnable(edits);
    // Both tabs need this: the order tab shows the power that the grids calculate.
    for (size_t i = 0; i < m_grids.size(); ++i) m_grids[i].edit(&m_teams[i]);
    if (!edits) return resetOrder();
    // `layOutOrder` may have moved and shrunk the cards. A jump that is still running would shift
    // them after the ring has put them back, so it is stopped first.
    for (D_Control* card : m_cards) card->stopActions();
    m_ring->RelocateContainer(AtOnce);
    m_heroes.open();
    showFront();
}

// --- The line-ups

size_t Best3TeamFrame::front() const {
    // Falls back to index 0 if the ring has no card, so that callers can use the result as an
    // index without a check.
    const D_Control* card = m_ring->GetTopChild();
    return card ? size_t(card->getTag()) : 0;
}

// Brings everything that depends on the front card up to date, so it has to run after each turn,
// edit and save. With the second of three cards in front, the label shows "2/3".
void Best3TeamFrame::showFront() {
    for (size_t i = 0; i < m_grids.size(); ++i) m_grids[i].setTouchable(i == front());
    setText("CanvasTop.Power.LabelHeroTeamPower", std::to_string(m_grids[front()].power()));
    setText("CanvasTop.Power.LabelName", formatText("%d/%d", int(front()) + 1, int(m_grids.size())));
    enable(EditButtons + "BtnSave", m_teams != m_saved);
    _refreshListBoxHero();
}

bool Best3TeamFrame::isFull() const { return m_grids[front()].heroes().size() >= Best3Lineup::Most; }

// Marks the chosen hero in the list, and greys those who can't be added to the front line-up: all if it is
// full, otherwise those whose family is already in a line-up, since it can fight only once in a match.
void Best3TeamFrame::_refreshListBoxHero() {
    // Collected from all the grids, not just the front one: a hero on a hidden card blocks his
    // family here too.
    std::set<int> families;
    for (const LineupGrid& grid : m_grids)
        for (const Hero* hero : grid.heroes()) families.insert(hero->GetHeroInfo()->Mark);
    const bool full = isFull();
    for (D_Canvas* cell : m_heroes.cells()) {
        const Hero* hero = ownHero(uint32_t(cell->getTag()));
        const bool free =
            hero && hero->GetHeroInfo() && !full && !families.contains(hero->GetHeroInfo()->Mark);
        // A chosen hero loses his mark while he can't be placed, for example because the front
        // line-up is full, but `m_chosen` keeps him. If the player turns to a card with room, he
        // is marked again.
        const bool chosen = free && m_chosen == uint32_t(cell->getTag());
        cell->SetTouchEnable(free);
        cell->SetGray(!free);
        cell->Show("ImageSelected", chosen);
        cell->setScale(chosen ? 1.1f : 1.f);
    }
    m_guardian.show(m_grids[front()].heroes(), StateBestOfThree);
}

// No grid takes touches during a turn, since the front card is changing. `roundViewEndRotate`
// calls `showFront`, which makes the new front grid touchable again.
void Best3TeamFrame::roundViewStartRotate() {
    if (!IsShow()) return;
    for (LineupGrid& grid : m_grids) {
        grid.deselect();
        grid.setTouchable(false);
    }
}

void Best3TeamFrame::roundViewEndRotate() {
    // On the order tab the grids must stay untouchable, and `showFront` would enable one.
    if (IsShow() && m_tab == Lineups) showFront();
}

// --- Saving the line-ups

bool Best3TeamFrame::IsHeroNull() const {
    const bool empty = std::any_of(m_teams.begin(), m_teams.end(), CHeroTeamMgr::IsTeamEmpty);
    if (empty) say(TextEachNeedsHero);
    return empty;
}

// `showFront` compares the copies again: after a successful save the save button is disabled,
// after a refused one it stays enabled.
void Best3TeamFrame::SaveFormation() {
    _commitLineup();
    m_grids[front()].deselect();
    showFront();
}

void Best3TeamFrame::_commitLineup() {
    if (IsHeroNull()) return;
    Best3Lineups lineups{};
    for (size_t i = 0; i < m_teams.size(); ++i)
        for (size_t cell = 0; cell < m_teams[i].size(); ++cell)
            if (m_teams[i][cell] > 0 && lineups[i].count < Best3Lineup::Most) {
                // `count` is both the next free index and the number of heroes so far. If the
                // first hero found has id 12 and stands in cell 4, `heroes[0]` becomes id 12 with
                // position 5, and `count` becomes 1.
                Best3Hero& hero = lineups[i].heroes[lineups[i].count++];
                hero.id = uint8_t(m_teams[i][cell]);
                hero.position = uint8_t(cell + 1);
            }
    // If the model refuses the line-ups, nothing is sent and `m_saved` stays, so the changes still
    // count as unsaved.
    if (!model().SetBest3Lineup(lineups, BestOfThree::SaveOnDevice)) return say(Texts::TeamNotReady);
    say(Texts::LineupSaved);
    // Set without waiting for the server, so that `Refresh` can recognise the answer as the state
    // already known.
    m_saved = m_teams;
    RequestBest3SetLineup(lineups);
    if (!model().info.rank) model().askInfo();
}

// --- Leaving

void Best3TeamFrame::_closeClickEvt(D_Control*) {
    // Changes can't be saved while a line-up is empty, so the player isn't asked about them.
    if (!IsHeroNull() && m_teams != m_saved)
        return FormationAlertFrame::Instance()->Show(FormationBestOfThree);
    // Reached without changes, but also if a line-up is empty. In that case `IsHeroNull` has shown
    // its message, and `BackFrame` drops the changes.
    BackFrame();
}

void Best3TeamFrame::BackFrame() {
    m_teams = m_saved;
    closeToCaller();
    hideBuildingButtons();
}

void Best3TeamFrame::Close(bool animated) {
    m_light.stop();
    m_numbers.stop();
    // The next opening must not inherit the opponent or the waiting state; otherwise `resetOrder`
    // would treat it as a match that was refused.
    m_opponent = 0;
    m_matchRequested = false;
    FormBase::Close(animated);
}

// --- The order

void Best3TeamFrame::layOutOrder() {
    for (size_t i = 0; i < m_cards.size(); ++i) {
        D_Control *card = m_cards[i], *slot = get(orderCard(i) + ".CardPlace");
        card->stopActions();
        card->setScale(OrderScale);
        // The place belongs to the order canvas, but the card is a child of the ring, so the point
        // is converted to the ring's coordinates. Actions are stopped before this, or the rest of
        // a jump would move the card away again.
        card->setPosition(m_ring->toLocal(middleOf(slot)));
        m_grids[i].setTouchable(false);
    }
}

void Best3TeamFrame::resetOrder() {
    // The server has refused the match, or hasn't answered. A player who keeps tapping hasn't seen this yet,
    // so these taps don't count.
    if (m_matchRequested) get("OrderCanvas.BtnCanvas")->markAsNew();
    m_matchRequested = false;
    m_order.fill(NoRound);
    m_given = 0;
    m_numbers.stop();
    get("OrderCanvas")->stopActions();
    layOutOrder();
    // The delayed steps of `animateOrder` run on these buttons. Stopping them also cancels an
    // `attack` that `startMatch` has scheduled but that is not due yet.
    for (size_t i = 0; i < m_cards.size(); ++i) {
        get(orderCard(i))->stopActions();
        setText(orderCard(i) + ".LabelOrder", "");
        setText(orderCard(i) + ".LabelPower", std::to_string(m_grids[i].power()));
    }
    enableOrderButtons(true);
}

void Best3TeamFrame::enableOrderButtons(bool on) {
    for (const char* button : {"BtnReset", "BtnAttack"}) get(OrderButtons + button)->SetTouchEnable(on);
}

void Best3TeamFrame::_doSetOrder(size_t card) {
    // Rounds are stored from 0 and shown from 1: the first card gets round 0, and since `m_given`
    // is 1 by then, its label says "1".
    m_order[card] = m_given++;
    setText(orderCard(card) + ".LabelOrder", std::to_string(m_given));
}

// The steps run on the order button, while the jump runs on the card itself. The jump takes 0.12 +
// 0.08 = 0.2 seconds, and `then` follows one second after its start, so it comes 0.8 seconds after
// the landing.
void Best3TeamFrame::animateOrder(size_t card, float delay, std::function<void()> then) {
    constexpr float jump = 0.12f, land = 0.08f, cheer = 1;  // seconds
    const auto begin = [this, card] {
        // The two moves cancel each other out, so the card ends where `layOutOrder` has put it.
        m_cards[card]->run(Sequence::create(MoveBy::create(jump, {0, uiScaled(20)}),
                                            MoveBy::create(land, {0, -uiScaled(20)})));
        m_grids[card].play(ReadyAction);
        for (int effect : NumberEffects) m_numbers.add(effect, get(orderCard(card) + ".LabelOrder"));
    };
    std::vector<FiniteAction*> steps = {Delay::create(delay), Call::create(bind(this, begin))};
    if (then) {
        steps.push_back(Delay::create(cheer));
        steps.push_back(Call::create(bind(this, [then] { then(); })));
    }
    get(orderCard(card))->run(Sequence::create(steps));
}

void Best3TeamFrame::tapOrder(size_t card) {
    // A card keeps its round; to change it, the player has to reset the whole order.
    if (m_order[card] != NoRound) return;
    _doSetOrder(card);
    animateOrder(card, 0);
    if (m_given != Best3Rounds - 1) return;
    // Only one card is left.
    const auto last = size_t(std::ranges::find(m_order, NoRound) - m_order.begin());
    // If the player taps card 2 and then card 0, `m_order` is {1, NoRound, 0}. The search finds
    // card 1, which gets round 2. The match still waits for the attack button.
    _doSetOrder(last);
    animateOrder(last, OrderDelay);
}

void Best3TeamFrame::startMatch() {
    constexpr int lastRound = Best3Rounds - 1;
    // Prevents a second request, or a reset during the animation. The cards needn't be disabled:
    // all of them have a round when this method returns, so `tapOrder` ignores them.
    enableOrderButtons(false);
    if (m_given == Best3Rounds) return attack();
    float delay = OrderDelay;
    for (size_t i = 0; i < m_order.size(); ++i) {
        if (m_order[i] != NoRound) continue;
        _doSetOrder(i);
        // Each card gets this callback, but only the one with the last round attacks, so there is
        // one request. Without any taps the cards start after 0.15, 0.3 and 0.6 seconds, and the
        // attack comes at 1.6 seconds.
        animateOrder(i, delay, [this, i] {
            if (m_order[i] == lastRound) attack();
        });
        delay *= 2;
    }
}

void Best3TeamFrame::attack() {
    // Set before the call, so that a refusal that arrives during it would already find the window
    // waiting.
    m_matchRequested = true;
    model().AttackBest3Player(m_opponent, m_order);
}
