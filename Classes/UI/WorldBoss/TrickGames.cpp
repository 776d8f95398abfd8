#include "Classes/UI/WorldBoss/TrickGames.h"

#include <algorithm>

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

size_t any(size_t count) { return size_t(randomInt()) % count; }

template <class List>
void shuffle(List& list) {
    for (size_t i = 1; i < list.size(); ++i) std::swap(list[i], list[any(i + 1)]);
}

std::string numbered(const char* pattern, size_t index) { return formatText(pattern, int(index + 1)); }

// --- One of six cards

class LuckCards final : public TrickGame {
public:
    LuckCards(D_Canvas* canvas, Choose choose) : TrickGame(canvas, std::move(choose)) {
        for (size_t i = 0; i < m_cards.size(); ++i) {
            m_cards[i] = canvas->Find<D_Canvas>(numbered("Card%dCanvas", i));
            m_faces[i] = canvas->Find<D_Canvas>(numbered("Score%dCanvas", i));
            m_places[i] = m_faces[i];
            onTap(numbered("Card%dCanvas", i), [this, i] {
                if (m_choose({})) m_chosen = i;
            });
        }
    }

    float dealSeconds() const override { return SeenFor + Gathers + Flies; }

    // Shows the cards first. Then they gather under the pile, and return face down.
    void deal(const Values& values) override {
        m_values = values;
        const Point pile = m_canvas->Find("CardTopCanvas")->getPosition();
        m_canvas->Show("CardTopCanvas");
        for (size_t i = 0; i < m_cards.size(); ++i) {
            place(i, true);
            showValue(i, values[i]);
            m_faces[i]->run(Sequence::create({Delay::create(SeenFor), MoveTo::create(Gathers, pile)}));
            m_cards[i]->setPosition(pile);
            m_cards[i]->run(Sequence::create({Delay::create(SeenFor + Gathers),
                                              Call::create(bind(this, [this, i] { cover(i); })),
                                              MoveTo::create(Flies, m_places[i])}));
        }
    }

    void startChoice() override {
        m_canvas->Show("CardTopCanvas", false);
        for (size_t i = 0; i < m_cards.size(); ++i) place(i, false);
    }

    void end(const MSG_RESP_WORLDBOSS_DEALTRICKEVENT& result) override {
        const Values shown = revealedCards(m_values, uint32_t(std::max(result.points, 0)), m_chosen);
        for (size_t i = 0; i < m_cards.size(); ++i) {
            showValue(i, shown[i]);
            turn(i, i == m_chosen ? 0 : OthersWait);
        }
    }

private:
    // In seconds. At the end the chosen card turns at once, and the other cards after `OthersWait`.
    static constexpr float SeenFor = 0.8f, Gathers = 0.25f, Flies = 0.35f, Turns = 0.35f, OthersWait = 0.8f;

    void place(size_t i, bool open) {
        for (D_Canvas* side : {m_cards[i], m_faces[i]}) {
            side->stopActions();
            side->setPosition(m_places[i]);
            side->setScale(1);
        }
        m_faces[i]->setVisible(open);
        m_cards[i]->setVisible(!open);
    }
    void cover(size_t i) {
        m_faces[i]->setVisible(false);
        m_cards[i]->setVisible(true);
    }
    void showValue(size_t i, uint32_t value) {
        m_faces[i]->SetText("Label", WorldBossMgr::FormatThousandsSeparator(value));
    }
    void turn(size_t i, float wait) {
        m_faces[i]->setPosition(m_places[i]);
        m_cards[i]->run(Sequence::create({Delay::create(wait), ScaleTo::create(Turns, 0, 1),
                                          Call::create(bind(this, [this, i] { place(i, true); }))}));
    }

    std::array<D_Canvas*, 6> m_cards{}, m_faces{};
    std::array<LayoutPosition, 6> m_places;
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
            m_left = MostRolls;
            m_canvas->schedule(bind(this, &Chance::roll), EachSeconds);
        });
    }

    void deal(const Values& values) override {
        m_canvas->unscheduleAll();
        std::tie(m_low, m_high) = std::minmax({values[0], values[1]});
        m_left = 0;
        m_isKnown = false;
        m_canvas->Show("SubMitCanvas");
        m_canvas->SetText("RangeLabel", formatText("%d%%-%d%%", int(m_low), int(m_high)));
    }

    void end(const MSG_RESP_WORLDBOSS_DEALTRICKEVENT& result) override {
        m_rate = result.outcome;
        m_isKnown = true;
        m_left = std::min(m_left, RollsAfterAnswer);
        if (!m_left) stop();
    }

    bool skipEnd() override {
        const bool rolled = m_left > 0;
        stop();
        return rolled;
    }

private:
    static constexpr float EachSeconds = 0.2f;
    // How many random rates are shown before the result: at most, and after the server has answered.
    static constexpr int MostRolls = 100, RollsAfterAnswer = 4;

    void roll(float) {
        if (m_left <= 0) return stop();
        --m_left;
        m_canvas->SetText("RangeLabel", formatText("%d%%", int(m_low + any(m_high - m_low + 1))));
    }
    void stop() {
        m_left = 0;
        m_canvas->unscheduleAll();
        if (m_isKnown) m_canvas->SetText("RangeLabel", formatText("%d%%", m_rate));
    }

    uint32_t m_low = 0, m_high = 0;
    int m_left = 0, m_rate = 0;  // random rates that are still to be shown; the result in percent
    bool m_isKnown = false;      // whether the server has sent the result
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
            if (m_selected < 0 || !m_choose({.asked = m_hero, .answer = m_skills[size_t(m_selected)]->Id}))
                return;
            m_open = false;
            m_canvas->Show("SubMitCanvas", false);
        });
    }

    // Asks for a random hero's first skill. Skills of other heroes are the wrong answers.
    void deal(const Values&) override {
        std::vector<UI_HeroManualInfo> heroes = heroManual();
        shuffle(heroes);
        const T_HeroInfo* asked = nullptr;
        m_skills.clear();
        for (const UI_HeroManualInfo& entry : heroes) {
            const T_SkillInfo* skill = skillTables().GetSkillInfo(uint16_t(entry.hero->Skill1), 1);
            if (!skill || m_skills.size() == Options || std::count(m_skills.begin(), m_skills.end(), skill))
                continue;
            if (!asked) asked = entry.hero;
            m_skills.push_back(skill);
        }
        m_open = asked;
        m_canvas->Show("SubMitCanvas", m_open);
        if (!asked) return;
        m_hero = asked->Id;
        m_right = m_skills[0];
        shuffle(m_skills);
        m_canvas->SetPicture("HeroImg", asked->Icon_a);
        m_canvas->SetText("NameLabel", uint32_t(asked->NameID));
        select(-1);
        for (size_t i = 0; i < Options; ++i) {
            auto* option = m_canvas->Find<D_Canvas>(numbered("Skill%dCanvas", i));
            option->setVisible(i < m_skills.size());
            if (i < m_skills.size()) option->SetPicture("IconImg", m_skills[i]->Icon);
            option->Find<D_Image>("IconImg")->SetGray(false);
            option->Show("RightImg", false);
            option->Show("WrongImg", false);
        }
    }

    void end(const MSG_RESP_WORLDBOSS_DEALTRICKEVENT& result) override {
        for (size_t i = 0; i < m_skills.size(); ++i) {
            auto* option = m_canvas->Find<D_Canvas>(numbered("Skill%dCanvas", i));
            const bool wrong = !result.outcome && int(i) == m_selected;
            option->Show("RightImg", m_skills[i] == m_right);
            option->Show("WrongImg", wrong);
            option->Find<D_Image>("IconImg")->SetGray(wrong);
        }
    }

private:
    static constexpr size_t Options = 3;

    void select(int option) {
        m_selected = option;
        for (size_t i = 0; i < Options; ++i)
            m_canvas->Show(numbered("Skill%dCanvas.SelectImg", i), int(i) == option);
    }

    std::vector<const T_SkillInfo*> m_skills;
    const T_SkillInfo* m_right = nullptr;
    uint32_t m_hero = 0;
    int m_selected = -1;
    bool m_open = false;
};

// --- True or false?

class Question final : public TrickGame {
public:
    Question(D_Canvas* canvas, Choose choose) : TrickGame(canvas, std::move(choose)) {
        onTap("RightCanvas", [this] { answer(1); });
        onTap("WrongCanvas", [this] { answer(0); });
    }

    void deal(const Values&) override {
        const auto& all = worldTables().worldBossQuiz();
        m_question = all.empty() ? T_WB_Trick_QA{} : all[any(all.size())];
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
    void answer(uint32_t given) {
        if (m_choose({.asked = uint32_t(m_question.text), .answer = given})) showAnswers(false);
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
    return {};
}

void TrickGame::onTap(const std::string& path, std::function<void()> tapped) {
    ::onTap(m_canvas->Find(path), this, std::move(tapped));
}

TrickGame::Values revealedCards(const TrickGame::Values& values, uint32_t won, size_t chosen) {
    std::vector<uint32_t> all(values.begin(), values.end());
    if (auto same = std::find(all.begin(), all.end(), won); same != all.end()) all.erase(same);
    shuffle(all);
    all.insert(all.begin(), won);
    std::swap(all[0], all[chosen]);
    TrickGame::Values shown{};
    std::copy_n(all.begin(), shown.size(), shown.begin());
    return shown;
}
