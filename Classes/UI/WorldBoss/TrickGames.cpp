/*
 * Runs four small guessing games, each drawn on a canvas that the caller hands over.
 * `TrickGame::create` picks the class for a kind, and the caller then drives it through `deal`,
 * `startChoice` and `end`. A tap goes through `m_choose`, and a game locks its choice in only if
 * that returns true, so a refused tap can be repeated. What the player wins comes from the
 * server's result; the random numbers here pick questions, mix cards and fill the time until the
 * answer is there.
 */
#include "Classes/UI/WorldBoss/TrickGames.h"

#include <algorithm>
#include <tuple>
#include <vector>

#include "Classes/Data/EventTables.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Logic/Heroes/HeroManual.h"
#include "Classes/Logic/WorldBoss/WorldBossMgr.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/base/Random.h"

using namespace engine;

namespace {

// Returns a number from 0 to `limit` - 1. `limit` must not be 0, since the remainder would be
// undefined. The cast comes before the remainder, so that a negative number can't give a negative
// index.
size_t randomBelow(size_t limit) { return size_t(randomInt()) % limit; }

template <class List>
void shuffle(List& list) {
    // Each item swaps with one at or before its own position. `i + 1` lets an item stay where it
    // is; with `i`, some orders could not come up. Lists with no item or one item are left as they
    // are.
    for (size_t i = 1; i < list.size(); ++i) std::swap(list[i], list[randomBelow(i + 1)]);
}

// The names of controls count from 1.
std::string numbered(const char* pattern, size_t index) { return formatText(pattern, int(index + 1)); }

// --- One of six cards

class LuckCards final : public TrickGame {
public:
    LuckCards(D_Canvas* canvas, Choose choose) : TrickGame(canvas, std::move(choose)) {
        for (size_t i = 0; i < Cards; ++i) {
            m_backs[i] = canvas->Find<D_Canvas>(numbered("Card%dCanvas", i));
            m_faces[i] = canvas->Find<D_Canvas>(numbered("Score%dCanvas", i));
            // Both sides of a card use the place of its face, so the back's own position in the
            // layout doesn't matter.
            m_places[i] = m_faces[i];
            onTap(numbered("Card%dCanvas", i), [this, i] {
                // The server isn't told which card was tapped. The index is kept here so that
                // `end` can put the won points on that card, and a refused tap must not change it.
                if (m_choose({})) m_chosen = i;
            });
        }
    }

    // Must cover the whole movement in `deal`: 0.8 + 0.25 + 0.35 = 1.4 seconds.
    float dealSeconds() const override { return SeenFor + Gathers + Flies; }

    // Shows the cards first. Then they gather under the pile, and return face down.
    void deal(const Values& values) override {
        // Kept because `end` needs the values for the cards that weren't chosen.
        m_values = values;
        const Point pile = m_canvas->Find("CardTopCanvas")->getPosition();
        m_canvas->Show("CardTopCanvas");
        for (size_t i = 0; i < Cards; ++i) {
            // Comes first because it stops movements left from the last game and resets both
            // sides. The back is moved to the pile only after this.
            place(i, Face);
            showValue(i, values[i]);
            m_faces[i]->run(Sequence::create({Delay::create(SeenFor), MoveTo::create(Gathers, pile)}));
            m_backs[i]->setPosition(pile);
            // The back waits unseen at the pile for 0.8 + 0.25 = 1.05 seconds, which is when the
            // face arrives there. Then the sides are swapped, and the back flies out.
            m_backs[i]->run(Sequence::create({Delay::create(SeenFor + Gathers),
                                              Call::create(bind(this, [this, i] { show(i, Back); })),
                                              MoveTo::create(Flies, m_places[i])}));
        }
    }

    // Also ends movements that are still running, so each card lies exactly at its place when the
    // choice begins.
    void startChoice() override {
        m_canvas->Show("CardTopCanvas", false);
        for (size_t i = 0; i < Cards; ++i) place(i, Back);
    }

    void end(const MSG_RESP_WORLDBOSS_DEALTRICKEVENT& result) override {
        // Negative points become 0 before the conversion; otherwise -1 would turn into 4294967295.
        const Values shown = revealedCards(m_values, uint32_t(std::max(result.points, 0)), m_chosen);
        for (size_t i = 0; i < Cards; ++i) {
            showValue(i, shown[i]);
            turnUp(i, i == m_chosen ? 0 : OthersWait);
        }
    }

private:
    // In seconds. At the end the chosen card turns at once, and the other cards after `OthersWait`.
    static constexpr float SeenFor = 0.8f, Gathers = 0.25f, Flies = 0.35f, Turns = 0.35f, OthersWait = 0.8f;

    enum Side { Face, Back };

    // Ends the card's movement, and shows the card at its place.
    void place(size_t i, Side side) {
        for (D_Canvas* card : {m_backs[i], m_faces[i]}) {
            card->stopActions();
            card->setPosition(m_places[i]);
            card->setScale(1);
        }
        show(i, side);
    }
    void show(size_t i, Side side) {
        m_faces[i]->setVisible(side == Face);
        m_backs[i]->setVisible(side == Back);
    }
    void showValue(size_t i, uint32_t value) {
        m_faces[i]->SetText("Label", WorldBossMgr::FormatThousandsSeparator(value));
    }
    // The back shrinks to no width, then `place` shows the face and sets the scale to 1 again,
    // without which the back would stay invisible in the next game. The chosen card is open after
    // 0.35 seconds, the others after 0.8 + 0.35 = 1.15.
    void turnUp(size_t i, float wait) {
        m_faces[i]->setPosition(m_places[i]);
        m_backs[i]->run(Sequence::create({Delay::create(wait), ScaleTo::create(Turns, 0, 1),
                                          Call::create(bind(this, [this, i] { place(i, Face); }))}));
    }

    static constexpr size_t Cards = Values().size();
    std::array<D_Canvas*, Cards> m_backs{}, m_faces{};  // the two sides of each card
    std::array<LayoutPosition, Cards> m_places;         // where the cards are when they don't move
    Values m_values{};
    size_t m_chosen = 0;
};

// --- A rate between two bounds

class Chance final : public TrickGame {
public:
    Chance(D_Canvas* canvas, Choose choose) : TrickGame(canvas, std::move(choose)) {
        onTap("SubMitCanvas", [this] {
            if (!m_choose({})) return;
            m_canvas->Show("SubMitCanvas", false);
            // Must be above 0 when `roll` first runs, or that call would stop at once. Without an
            // answer the rates run for 100 * 0.2 = 20 seconds, and the last one stays until `end`.
            m_rollsLeft = MostRolls;
            m_canvas->schedule(bind(this, &Chance::roll), EachSeconds);
        });
    }

    void deal(const Values& values) override {
        // Ends a roll that is left from the last game, which would overwrite the new range.
        m_canvas->unscheduleAll();
        // The bounds may come in either order: 60 and 40 give `m_low` 40 and `m_high` 60. The
        // braces make `minmax` return copies, not references to temporaries.
        std::tie(m_low, m_high) = std::minmax({values[0], values[1]});
        m_rollsLeft = 0;
        m_isKnown = false;
        m_canvas->Show("SubMitCanvas");
        m_canvas->SetText("RangeLabel", formatText("%d%%-%d%%", int(m_low), int(m_high)));
    }

    void end(const MSG_RESP_WORLDBOSS_DEALTRICKEVENT& result) override {
        m_rate = result.outcome;
        m_isKnown = true;
        // With 95 rates left, 4 more are shown, and the fifth call of `roll` shows the result,
        // about a second after the answer. If fewer than 4 are left, their number stays.
        m_rollsLeft = std::min(m_rollsLeft, RollsAfterAnswer);
        // No roll is running that could show the result later, so it is shown now.
        if (!m_rollsLeft) stop();
    }

    bool skipEnd() override {
        // Read before `stop`, which sets the count to 0. If the answer isn't there yet, the
        // rolling just ends, and `end` shows the rate as soon as it comes.
        const bool wasRolling = m_rollsLeft > 0;
        stop();
        return wasRolling;
    }

private:
    static constexpr float EachSeconds = 0.2f;
    // How many random rates are shown before the result: at most, and after the server has answered.
    static constexpr int MostRolls = 100, RollsAfterAnswer = 4;

    void roll(float) {
        if (m_rollsLeft <= 0) return stop();
        --m_rollsLeft;
        // The + 1 makes the upper bound possible: for 40 to 60, `randomBelow(21)` adds 0 to 20.
        m_canvas->SetText("RangeLabel", formatText("%d%%", int(m_low + randomBelow(m_high - m_low + 1))));
    }
    void stop() {
        m_rollsLeft = 0;
        m_canvas->unscheduleAll();
        if (m_isKnown) m_canvas->SetText("RangeLabel", formatText("%d%%", m_rate));
    }

    uint32_t m_low = 0, m_high = 0;  // the bounds, in percent
    int m_rollsLeft = 0;             // how many random rates are still to be shown
    int m_rate = 0;                  // the result in percent
    bool m_isKnown = false;          // whether the server has sent the result
};

// --- Which skill does the hero have?

class Memory final : public TrickGame {
public:
    Memory(D_Canvas* canvas, Choose choose) : TrickGame(canvas, std::move(choose)) {
        for (size_t i = 0; i < Options; ++i)
            onTap(numbered("Skill%dCanvas", i), [this, i] {
                if (m_open) select(int(i));
            });
        onTap("SubMitCanvas", [this] {
            if (m_selected == None) return;
            if (!m_choose({.asked = m_hero, .answer = m_skills[size_t(m_selected)]->Id})) return;
            // Closed only after the choice was accepted. From then on taps on the skills do
            // nothing, so `m_selected` still names the sent answer when `end` marks it.
            m_open = false;
            m_canvas->Show("SubMitCanvas", false);
        });
    }

    // Asks for a random hero's first skill. Skills of other heroes are the wrong answers. There are fewer
    // answers if the manual has too few different skills.
    void deal(const Values&) override {
        std::vector<UI_HeroManualInfo> heroes = heroManual();
        shuffle(heroes);
        const T_HeroInfo* asked = nullptr;
        m_skills.clear();
        for (const UI_HeroManualInfo& entry : heroes) {
            if (m_skills.size() == Options) break;
            constexpr uint8_t level = 1;
            const T_SkillInfo* skill = skillTables().GetSkillInfo(uint16_t(entry.hero->Skill1), level);
            // Skips heroes without a known skill, and skills that are already an option; otherwise
            // two options could both be right. Heroes with the skills A, A, B, C give the options
            // A, B, C.
            if (!skill || std::ranges::count(m_skills, skill)) continue;
            // The first hero with a usable skill is the one asked for, so his skill is at index 0
            // until the options are shuffled.
            if (!asked) asked = entry.hero;
            m_skills.push_back(skill);
        }
        // If no hero has a usable skill, the game can't be answered: the button is hidden and taps
        // are ignored.
        m_open = asked != nullptr;
        m_canvas->Show("SubMitCanvas", m_open);
        if (!asked) return;
        m_hero = asked->Id;
        // Must be read before the shuffle, which moves the right answer to a random index.
        m_right = m_skills[0];
        shuffle(m_skills);
        m_canvas->SetPicture("HeroImg", asked->Icon_a);
        m_canvas->SetText("NameLabel", uint32_t(asked->NameID));
        select(None);
        for (size_t i = 0; i < Options; ++i) {
            auto* option = m_canvas->Find<D_Canvas>(numbered("Skill%dCanvas", i));
            option->setVisible(i < m_skills.size());
            if (i < m_skills.size()) option->SetPicture("IconImg", m_skills[i]->Icon);
            // Takes back the marks that `end` made in the last game, on hidden options too.
            option->Find<D_Image>("IconImg")->SetGray(false);
            option->Show("RightImg", false);
            option->Show("WrongImg", false);
        }
    }

    void end(const MSG_RESP_WORLDBOSS_DEALTRICKEVENT& result) override {
        for (size_t i = 0; i < m_skills.size(); ++i) {
            auto* option = m_canvas->Find<D_Canvas>(numbered("Skill%dCanvas", i));
            // The server decides whether the answer was wrong, while the right option is known
            // from `deal`. A wrong answer therefore marks two options: the chosen one as wrong and
            // `m_right` as right.
            const bool wrong = !result.outcome && int(i) == m_selected;
            option->Show("RightImg", m_skills[i] == m_right);
            option->Show("WrongImg", wrong);
            option->Find<D_Image>("IconImg")->SetGray(wrong);
        }
    }

private:
    static constexpr size_t Options = 3;
    static constexpr int None = -1;

    // `None` equals no index, so it clears the mark on all options.
    void select(int option) {
        m_selected = option;
        for (size_t i = 0; i < Options; ++i)
            m_canvas->Show(numbered("Skill%dCanvas.SelectImg", i), int(i) == option);
    }

    std::vector<const T_SkillInfo*> m_skills;  // the possible answers
    const T_SkillInfo* m_right = nullptr;      // the right answer
    uint32_t m_hero = 0;                       // the kind of the hero who is asked for
    int m_selected = None;                     // index of the player's answer
    bool m_open = false;                       // whether the player can still choose
};

// --- True or false?

class Question final : public TrickGame {
public:
    Question(D_Canvas* canvas, Choose choose) : TrickGame(canvas, std::move(choose)) {
        onTap("RightCanvas", [this] { answer(true); });
        onTap("WrongCanvas", [this] { answer(false); });
    }

    void deal(const Values&) override {
        const auto& all = worldTables().worldBossQuiz();
        // An empty table gives a blank question, because `randomBelow(0)` must not be called. The
        // entry is copied, as `end` needs its other texts.
        m_question = all.empty() ? T_WB_Trick_QA{} : all[randomBelow(all.size())];
        m_canvas->SetText("QuestionLabel", uint32_t(m_question.text));
        showAnswers(true);
    }

    // The question has a text for a right answer, and one for a wrong answer.
    void end(const MSG_RESP_WORLDBOSS_DEALTRICKEVENT& result) override {
        showAnswers(false);
        m_canvas->SetText("QuestionLabel",
                          uint32_t(result.outcome ? m_question.Text1Id : m_question.Text2Id));
    }

private:
    void answer(bool isTrue) {
        // The number of the question's text tells the server which question was answered. The
        // buttons stay if the choice is refused.
        if (m_choose({.asked = uint32_t(m_question.text), .answer = isTrue})) showAnswers(false);
    }
    void showAnswers(bool shown) {
        for (const char* button : {"RightCanvas", "WrongCanvas"}) m_canvas->Show(button, shown);
    }

    T_WB_Trick_QA m_question;
};

}  // namespace

Ptr<TrickGame> TrickGame::create(WB_TrickKind kind, D_Canvas* canvas, Choose choose) {
    switch (kind) {
        case LuckCard: return Ptr<TrickGame>::adopt(new LuckCards(canvas, std::move(choose)));
        case PaidChance: return Ptr<TrickGame>::adopt(new Chance(canvas, std::move(choose)));
        case HeroMemory: return Ptr<TrickGame>::adopt(new Memory(canvas, std::move(choose)));
        case TrickQuestion: return Ptr<TrickGame>::adopt(new Question(canvas, std::move(choose)));
    }
    // A kind without a class gives an empty pointer, so the caller must check the result.
    return {};
}

void TrickGame::onTap(const std::string& path, std::function<void()> tapped) {
    ::onTap(m_canvas->Find(path), this, std::move(tapped));
}

// `chosen` must be a valid card index. For the values 10 to 60 in tens, `won` 30 and `chosen` 2,
// the other five are shuffled, 30 is put in front and then swapped to index 2.
TrickGame::Values revealedCards(const TrickGame::Values& values, uint32_t won, size_t chosen) {
    std::vector<uint32_t> all(values.begin(), values.end());
    // Removes one card at most, so if two cards have the won value, the other one still shows it.
    if (auto same = std::ranges::find(all, won); same != all.end()) all.erase(same);
    shuffle(all);
    // If `won` was on no card, there are now seven values. The last is dropped below, a random one
    // thanks to the shuffle, and not `won`, as `chosen` is at most 5.
    all.insert(all.begin(), won);
    std::swap(all[0], all[chosen]);
    TrickGame::Values shown{};
    std::copy_n(all.begin(), shown.size(), shown.begin());  // one value is left out if `won` was on no card
    return shown;
}
