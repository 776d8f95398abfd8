#include "Classes/UI/Coop/MultiPveBattleFrame.h"

#include <algorithm>

#include "Classes/Battle/kernel/BattleMath.h"
#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/MagicTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Coop/CoopBattle.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/scene/BattleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Coop/MultiBattleFrame.h"
#include "Classes/UI/Coop/MultiPveReportFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "Classes/Widgets/D_TimerImage.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/base/Random.h"

using battle::FramesASecond;
using engine::formatText;

namespace {

enum : uint32_t {
    TextNotHere = 34058,
    TextRound = 34925,
    TextOwnHeroes = 47024,
    TextPassed = 124035,
    TextFriendsHeroes = 124058,
    TextFriendLeft = 124046
};

const std::string NextHero = "CanvasHeros.Hero_5";
std::string slotName(int slot) { return formatText("CanvasHeros.Hero_%d", slot + 1); }

CoopBattle& model() { return *CoopBattle::Instance(); }
int pauseOf(int spell) { return teamTables().GetMultiPveMagicCd(spell) * FramesASecond; }  // frames

// Returns the ids of the player's heroes in a random order.
std::vector<int> shuffledHeroes() {
    std::vector<int> heroes;
    for (const Hero* hero : model().ownHeroes()) heroes.push_back(hero->GetID());
    for (auto place = heroes.begin(); place != heroes.end(); ++place) {
        const auto chosen = place + engine::randomInt() % (heroes.end() - place);
        std::rotate(place, chosen, chosen + 1);
    }
    return heroes;
}

const Hero* heroOf(int id) {
    for (const Hero* hero : model().ownHeroes())
        if (hero->GetID() == id) return hero;
    return nullptr;
}

// Whether a hero may land at a point, or the spell be cast there. For a hero, a point beside the map is moved
// to the nearest cell.
bool mayLand(const BattleScene& scene, engine::Point& at, bool isSpell) {
    constexpr bool clamp = true;
    return isSpell ? scene.isOnField(at) : scene.GetCellValueByPosion(at, clamp) == DefenseInfo::Free;
}

}  // namespace

MultiPveBattleFrame::MultiPveBattleFrame()
    : BaseFrame("MultiPveBattle.xml"),
      m_course({{.id = BattleRuns,
                 .seconds = 1,  // `_initData` sets the real time
                 .tip = Texts::FightEndsIn,
                 .then = [this] { m_course.enter(BattleFinishes); }},
                {.id = BattleFinishes, .showsClock = false}}) {
    BattleHub::get().screens.push_back(this);
}

void MultiPveBattleFrame::_initUI() {
    BaseFrame::_initUI();
    for (int slot = 0; slot < CoopSlots::Heroes; ++slot)
        onClick(slotName(slot), [this, slot] { choose(slot); });
    onClick("MagicIcon", [this] { choose(CoopSlots::Spell); });
    m_course.attach(*layout());
    m_guardian.attach(get("CanvasProtector"));
    NC::AddListener(NC::HealthBegins, [this] {
        const int hp = NC::GetCurrentArg<int>(2);
        showHealth(NC::GetCurrentArg<unsigned>(1), hp, hp);
    });
    NC::AddListener(NC::HealthChanges, this, &MultiPveBattleFrame::showHealth);
    onClick("BtnEndBattle", [] {
        if (model().hasWonRounds())
            Alerts::ask(AlertLeaveTeamFight);
        else
            model().leave();
    });
    initChat();
}

void MultiPveBattleFrame::initChat() {
    m_chat.attach(this, "CanvasQuickMsg", "ChatShade");
    onClick("CanvasChat", [this] { m_chat.show(); });
    const T_MultiPveShortCut words = teamTables().GetMultiPveShortCut();
    const auto offer = [&](const char* list, const std::vector<int32_t>& values, CoopChat kind) {
        auto* box = get<D_ListBox>(std::string("CanvasQuickMsg.") + list);
        box->Build(int(values.size()));
        for (int i = 0; i < box->Count(); ++i) {
            auto* item = box->Data(i)->Find<D_Canvas>("CanvasItem");
            const int32_t value = values[size_t(i)];
            if (kind == CoopEmoji) item->SetPicture("Img", formatText("icon/emoji/%d.png", value));
            if (kind == CoopPhrase) item->SetText("Label", uint32_t(value));
            onTap(item, this, [=, this] {
                MultiPve_RequestQuickChat(kind, value);
                m_chat.hide();
            });
        }
    };
    offer("ListEmoji", words.EmojiID, CoopEmoji);
    offer("ListBoxMsg", words.ShortcutID, CoopPhrase);
}

void MultiPveBattleFrame::_setText() {
    BaseFrame::_setText();
    setText("BtnEndBattle.Label", Texts::EndFight);
    setText("LabelFriendLeave", TextFriendLeft);
}

void MultiPveBattleFrame::_initData() {
    m_slots = CoopSlots(shuffledHeroes(), model().spellOf(ownId()));
    for (int slot = 0; slot < CoopSlots::Heroes; ++slot) showFullHealth(m_slots.hero(slot).id);
    shrinkCount();
    for (const char* part : {"CanvasPass", "SelfMsg", "FriendMsg"}) show(part, false);
    ShowMultiPveFriendLeaveClew(m_friendLeft);
    setText("LabelFriendName", MultiBattleFrame::GetOtherPlayerInfo().name);
    // The time and the number of steps are for all rounds together.
    const int seconds = teamTables().multiPveTime();
    m_course.reset();
    m_course.enter(BattleRuns);
    m_course.setSecondsLeft(float(seconds));
    Stage::Instance()->SetBattleFrameCount(seconds * FramesASecond);
    beginRound();
}

void MultiPveBattleFrame::Close(bool animated) {
    if (IsShow()) Stage::Instance()->ReSetBattleFrameCount();
    m_ready.stop();
    m_course.reset();
    BaseFrame::Close(animated);
}

// --- Heroes who can be sent

void MultiPveBattleFrame::shrinkCount() {
    auto* left = get<D_Label>("CanvasCount.LabelHeroNum");
    left->stopActions();
    constexpr float large = 2, usual = 1, seconds = 0.3f;
    left->setScale(large);
    left->run(engine::ScaleTo::create(seconds, usual));
}

void MultiPveBattleFrame::refresh() {
    if (!IsShow() || m_isOver) return;
    for (int slot = 0; slot < CoopSlots::Heroes; ++slot) {
        const CoopSlots::HeroSlot& now = m_slots.hero(slot);
        const bool isDead = now.state == now.Dead;
        showHero(slotName(slot), now.id, now.state != now.Free);
        auto* canvas = get<D_Canvas>(slotName(slot));
        canvas->Show("ImageSelected", slot == m_slots.chosen());
        canvas->Show("ImgDead", isDead);
        if (isDead) canvas->Show("ProgressHp", false);
    }
    const std::vector<int>& waiting = m_slots.waiting();
    constexpr bool grey = false;
    showHero(NextHero, waiting.empty() ? CoopSlots::None : waiting.front(), grey);
    for (const char* part : {"ImageSelected", "ImgDead", "ProgressHp"})
        get<D_Canvas>(NextHero)->Show(part, false);
    showSpell();
    show("CanvasCount", !waiting.empty());
    setText("CanvasCount.LabelHeroNum", formatText(GetTextInfo(TextOwnHeroes), int(waiting.size())));
    setText("LabelFriendHeroNum", formatText(GetTextInfo(TextFriendsHeroes), model().teammateHeroesLeft()));
}

void MultiPveBattleFrame::showHero(const std::string& path, int id, bool grey) {
    const Hero* hero = heroOf(id);
    auto* canvas = get<D_Canvas>(path);
    canvas->setVisible(hero);
    if (!hero) return;
    canvas->SetPicture("Icon", hero->GetHeroInfo()->Icon_s);
    SetHeroBkgByHero(canvas->Find<D_Image>("ImgBkg"), hero);
    for (const char* part : {"Icon", "ImgBkg"}) canvas->Find<D_Image>(part)->SetGray(grey);
    canvas->SetText("LabelNum", levelText(hero->GetLvl()));
}

void MultiPveBattleFrame::showSpell() {
    constexpr int Ready = 197;
    const CoopSlots::SpellSlot& now = m_slots.spell();
    const T_MagicInfo* spell = magicTables().GetMagicInfo(uint16_t(now.id));
    auto* magic = get<D_Canvas>("MagicIcon");
    magic->setVisible(spell);
    if (!spell) return;
    magic->SetPicture("Icon", spell->ImageIcon);
    magic->Show("ImageSelected", m_slots.chosen() == CoopSlots::Spell);
    magic->Show("CDTimer", now.state == now.Pauses);
    if (now.state != now.Free)
        m_ready.stop();
    else if (!m_ready.isPlaying())
        m_ready.play(Ready, magic);
}

// Shows the health of the player's heroes. The teammate's heroes have other ids.
void MultiPveBattleFrame::showHealth(uint32_t hero, int most, int now) {
    if (!IsShow()) return;
    for (int slot = 0; slot < CoopSlots::Heroes; ++slot) {
        if (m_slots.hero(slot).id != int(hero)) continue;
        auto* health = get<D_Canvas>(slotName(slot))->Find<D_ProgressEx>("ProgressHp");
        health->SetMaximum(most);
        health->SetContentValue(now);
        health->setVisible(now >= 1);
    }
}

void MultiPveBattleFrame::showFullHealth(int hero) {
    constexpr int percent = 100;
    showHealth(uint32_t(hero), percent, percent);
}

// --- Sending a hero, or the spell

void MultiPveBattleFrame::choose(int slot) {
    m_slots.choose(slot);
    refresh();
}

// Returns false even if a hero was sent, since he lands only when the server has confirmed it.
bool MultiPveBattleFrame::Deploy(battle::Point& at) {
    auto* scene = SceneManager::GetInstance()->FindScene<BattleScene>(SceneKind::Battle);
    if (!IsShow() || m_slots.chosen() == CoopSlots::None || !model().mayPlace() || !scene) return false;
    engine::Point place{at.x, at.y};
    const bool isSpell = m_slots.chosen() == CoopSlots::Spell;
    if (!mayLand(*scene, place, isSpell)) {
        if (!isSpell) scene->ShowDefenseView();
        say(TextNotHere);
        return false;
    }
    const auto sent = uint16_t(m_slots.send(SceneBattleProcessor::Instance()->GetCurrFPS()));
    model().place(sent, isSpell ? BattleOperationPlace::Spell : BattleOperationPlace::Hero,
                  {place.x, place.y});
    if (!isSpell) scene->ignoreFinger();  // else the same touch would send the next hero, too
    refresh();
    return false;
}

// --- Heroes in the battle

void MultiPveBattleFrame::placed(const BattleOperationPlace& place) {
    const bool isSpell = place.kind == BattleOperationPlace::Spell;
    if (isSpell && place.user == ownId()) m_slots.cast(place.frame + pauseOf(place.object));
    if (!isSpell) settle(place.object, HeroState::Settled);
    refresh();
}

void MultiPveBattleFrame::settle(uint16_t hero, HeroState state) {
    m_slots.enter(hero);
    if (state == HeroState::Dead) HeroDead(hero);
}

void MultiPveBattleFrame::HeroDead(uint32_t hero) {
    const int next = m_slots.replace(int(hero));
    if (next != CoopSlots::None) {
        shrinkCount();
        showFullHealth(next);
    }
    refresh();
}

void MultiPveBattleFrame::UpdateUserPlaceInfoMgr(int frame) {
    const bool changed = m_slots.update(frame);
    showPause();
    if (changed) refresh();
}

void MultiPveBattleFrame::showPause() {
    const CoopSlots::SpellSlot& spell = m_slots.spell();
    if (!IsShow() || spell.state != spell.Pauses) return;
    const float left = float(m_slots.pauseLeft()), all = float(pauseOf(spell.id));
    get<D_Canvas>("MagicIcon")->Find<D_TimerImage>("CDTimer")->setPercentage(left * 100 / all);
}

void MultiPveBattleFrame::ResumeAllPlace() {
    m_slots.freeUnconfirmed();
    refresh();
}

bool MultiPveBattleFrame::IsMultiPveAllHeroDead() const { return m_slots.areAllDead(); }

// --- The teammate, and the rounds

void MultiPveBattleFrame::Update(float seconds) {
    if (!IsShow()) return;
    if (model().releasedFrame() > 0) m_course.update(seconds);
    if (!model().takeResult()) return;
    if (Alerts::shownKind() == AlertLeaveTeamFight) Alerts::close();
    m_isOver = true;
    for (const char* part :
         {"SelfMsg", "FriendMsg", "CanvasChat", "LabelLevel", "CanvasHeros", "CanvasCount", "MagicIcon"})
        show(part, false);
    MultiPveReportFrame::Instance()->ShowResult();
}

void MultiPveBattleFrame::beginRound() {
    if (!IsShow()) return;
    setText("LabelLevel", formatText(GetTextInfo(TextRound), model().round()));
    m_isOver = false;
    for (const char* part : {"CanvasChat", "LabelLevel", "CanvasHeros"}) show(part);
    m_slots.beginRound();
    const auto heroes = model().ownHeroes();
    m_guardian.show({heroes.begin(), heroes.end()}, StateCoopRoom);
    refresh();
}

void MultiPveBattleFrame::ShowMultiPvePassClew(int round) {
    if (!IsShow()) return;
    constexpr float stays = 2, fades = 1;
    setText("CanvasPass.Label", formatText(GetTextInfo(TextPassed), round, CoopRounds));
    auto* notice = get<D_Canvas>("CanvasPass");
    auto* label = notice->Find<D_Label>("Label");
    auto* ground = notice->Find<D_Image>("bgImg");
    label->StopFadeOut();
    label->setOpacity(255);
    ground->stopActions();
    ground->setOpacity(255);
    notice->setVisible(true);
    notice->stopActions();
    const auto fade = [=] {
        label->FadeOut(fades);
        ground->run(engine::FadeOut::create(fades));
    };
    notice->run(engine::Sequence::create(
        {engine::Delay::create(stays), engine::Call::create(engine::bind(this, fade)),
         engine::Delay::create(fades),
         engine::Call::create(engine::bind(this, [this] { show("CanvasPass", false); }))}));
}

void MultiPveBattleFrame::ShowMultiPveFriendLeaveClew(bool hasLeft) {
    m_friendLeft = hasLeft;
    if (!IsShow()) return;
    show("LabelFriendLeave", hasLeft);
    show("LabelFriendHeroNum", !hasLeft);
}

void MultiPveBattleFrame::UpdateMultiPveChatContent(const MSG_RESP_MPVE_QUICK_CHAT& m) {
    if (!IsShow()) return;
    constexpr float stays = 2.5f;
    const std::string name = m.user == ownId() ? "SelfMsg" : "FriendMsg";
    auto* bubble = get<D_Canvas>(name);
    const bool isEmoji = m.kind == CoopEmoji;
    bubble->Show("ImgEmoji", isEmoji);
    bubble->Show("LabelContent", !isEmoji);
    if (isEmoji) bubble->SetPicture("ImgEmoji", formatText("icon/emoji/%d.png", int(m.value)));
    if (!isEmoji) bubble->SetText("LabelContent", uint32_t(m.value));
    bubble->setVisible(true);
    bubble->stopActions();
    bubble->run(engine::Sequence::create(
        engine::Delay::create(stays),
        engine::Call::create(engine::bind(this, [this, name] { show(name, false); }))));
}
