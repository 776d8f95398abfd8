// Installs the screens of soul arms, which the game calls heirlooms, and handles their messages.
#include "Classes/Data/GameStates.h"
#include "Classes/Data/Gear.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemNews.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/SoulArmsMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Activity/GrowthPage.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/SoulArms/SoulArmsCards.h"
#include "Classes/UI/SoulArms/SoulArmsDevourFrame.h"
#include "Classes/UI/SoulArms/SoulArmsHallFrame.h"
#include "Classes/UI/SoulArms/SoulArmsInfoFrame.h"
#include "Classes/UI/SoulArms/SoulArmsPromotionEffectFrame.h"
#include "Classes/UI/SoulArms/SoulArmsPromotionFrame.h"
#include "Classes/UI/SoulArms/SoulArmsSkillFrame.h"

namespace {

enum : uint32_t {
    TextFitsHim = 117707,
    TextHasWaited = 117720,
    TextSharper = 117728,
    TextNoneFinished = 117779
};

const Player_SoulArms& rules() { return *Player_SoulArms::Instance(); }

void RespSoulArmsInfo(const MSG_RESP_SOULARMS_INFO& message) {
    PlayerBase* owner = Owners::of(message.userId);
    owner->soulArms.Server_RespSoulArmsInfo(message);
    if (owner == GetMainPlayer()) rules().InitIsNoGetSoulArms();
}

void RespUpdateSoulArmsInfo(const MSG_UPDATE_SOULARMS_INFO& message) {
    if (GetMainPlayer()->soulArms.Server_RespUpdateSoulArmsInfo(message) == SoulArmsPoints)
        SoulArmsDevourFrame::Instance()->Refresh();
}

// --- Answers to the player's requests. The changed data has arrived before them

void RespActivateSoulArms(const MSG_RESP_SOULARMS_RESULT& m) {
    SoulArmsHallFrame::Instance()->Answered();
    if (m.result != m.Done) return;
    say(TextHasWaited);
    SoulArmsHallFrame::Instance()->SetShowIndexFun(0);  // the refreshed list begins at its top
    SoulArmsHallFrame::Instance()->Refresh();
    HeroFrame::Instance()->Refresh();
    rules().InitIsNoGetSoulArms();
}

void RespEquipSoulArms(const MSG_RESP_SOULARMS_RESULT& m) {
    if (m.result != m.Done) return;
    say(TextFitsHim);
    HeroFrame::Instance()->Refresh();
}

void RespUpgradeSoulArms(const MSG_RESP_SOULARMS_RESULT& m) {
    if (m.result != m.Done) return;
    say(TextSharper);
    SoulArmsInfoFrame::Instance()->Refresh();
    SoulArmsInfoFrame::Instance()->ShowUpgradeEffect();
}

void RespAdvanceSoulArms(const MSG_RESP_ADVANCE_SOULARMS& m) {
    if (m.result != m.Done) return;
    for (uint32_t hero : Message::entries(m.heroes, m.count)) GetMainPlayer()->RemoveHeroByID(hero);
    if (GameLogic::Instance()->GetState() == StateMainCity)  // the answer may come late
        SoulArmsPromotionEffectFrame::Instance()->RespAdvanceSuccess(m.arms);
}

void RespSoulArmsResetSkill(const MSG_RESP_SOULARMS_RESULT& m) {
    SoulArmsSkillFrame::Instance()->RespSoulArmsResetSkill(m.result == m.Done, E_SoulArmsSkillStep(m.step));
}

void installMessages() {
    Messages::on<MSG_RESP_SOULARMS_INFO>(RespSoulArmsInfo);
    Messages::on<MSG_UPDATE_SOULARMS_INFO>(RespUpdateSoulArmsInfo);
    Messages::on<MSG_RESP_SOULARMS_RESULT>(SoulArmsActivated, RespActivateSoulArms);
    Messages::on<MSG_RESP_SOULARMS_RESULT>(SoulArmsEquipped, RespEquipSoulArms);
    Messages::on<MSG_RESP_SOULARMS_RESULT>(SoulArmsUpgraded, RespUpgradeSoulArms);
    Messages::on<MSG_RESP_SOULARMS_RESULT>(SoulArmsSkillReset, RespSoulArmsResetSkill);
    Messages::on<MSG_RESP_ADVANCE_SOULARMS>(RespAdvanceSoulArms);
    // A soul arm was refined.
    Messages::on(3762, [] { SoulArmsInfoFrame::Instance()->RespSoulArmsRefreshAttribute(); });
    Messages::on<MSG_RESP_USE_ITEM_SOULARMS>([](auto& message) {
        if (message.points) SoulArmsDevourFrame::Instance()->ShowDevourEffect();
    });
}

void installQuestions() {
    SoulArmsSkillFrame* skills = SoulArmsSkillFrame::Instance();
    Alerts::ok(AlertKeepSoulArmSkill, [=](int soulArm) {
        skills->RequestResetSkill(soulArm, TakeSoulArmsSkill);
        return true;  // true: the skills are shown again
    });
    Alerts::ok(AlertFinishSoulArm,
               [](const AlertArgs&) { SoulArmsPromotionFrame::Instance()->PromotionSoulArms(); });
    // When the player has agreed, the screen that asked him is shown again first, since it may ask about the
    // price next.
    Alerts::ok(AlertRefineFine, [](int /*soulArm*/, int payment) {
        SoulArmsInfoFrame::Instance()->ShowFrame();
        SoulArmsInfoFrame::Instance()->RequestRefreshAttributeByAlert(E_RefineSoulArms(payment));
    });
    for (int question : {AlertDrawnSkillGood, AlertDrawnSkillGoodFull})
        Alerts::ok(question, [=](int cost) {
            skills->ShowFrame();
            skills->DoReqRefreshSkill(cost);
        });

    PaidActions::on(PaySoulArmAttribute, [](const PaidArgs&) {
        SoulArmsInfoFrame::Instance()->RequestRefreshAttribute(RefineForMerit);
    });
    for (int action : {PaySoulArmAttributeFull, PaySoulArmAttributeMore})
        PaidActions::on(action, [](const PaidArgs&) {
            SoulArmsInfoFrame::Instance()->RequestRefreshAttribute(RefineForCredits);
        });
    // `full`: the player has no space for the receipts that he gets for his sparks.
    for (bool full : {false, true}) {
        const auto run = [=](const PaidArgs& args) {
            const auto soulArm = int(args[0]);
            skills->Confirmed(soulArm, full, args.ticked);
        };
        const auto ticked = [=](const PaidArgs&) { return std::optional(skills->isTicked(full)); };
        PaidActions::on(full ? PaySoulArmSkillFull : PaySoulArmSkill, {.run = run, .ticked = ticked});
    }
    // When the player uses polish, it draws a skill.
    for (int polish : {OldPolish, FinePolish}) ItemUse::onUsed(polish, [=] { skills->Asked(); });
}

// A soul arm rises by levels; at the highest one, a last step finishes it.
enum class Step { Level, Last };

// Returns the player's first soul arm for which this is the next step; null: none.
const SoulArmsBaseInfo* firstReadyFor(Step step) {
    for (const SoulArmsBaseInfo* kind : rules().owned()) {
        const SoulArmsInfoNode* own = GetMainPlayer()->soulArms.GetSoulArm(kind->ID);
        const Step next = own->level >= SoulArmsTopLevel ? Step::Last : Step::Level;
        if (!own->advanced && next == step) return kind;
    }
    return nullptr;
}

// Opens the page on which that step is done; if it is no soul arm's next step, the list of all soul arms.
bool goToStep(Step step) {
    const SoulArmsBaseInfo* kind = firstReadyFor(step);
    if (!kind)
        SoulArmsHallFrame::Instance()->Show();
    else if (step == Step::Last)
        SoulArmsPromotionFrame::Instance()->Show(kind);
    else
        SoulArmsInfoFrame::Instance()->ShowSoulArmsUpdateInfo(kind, SoulArmsTabUpgrade);
    return true;
}

// Opens the skills of the soul arm `wanted`, or of the first finished one if that isn't finished.
void showFinished(int64_t wanted) {
    const auto& own = GetMainPlayer()->soulArms.all();
    const auto isFinished = [](const auto& entry) { return entry.second.advanced != 0; };
    auto shown = own.find(uint16_t(wanted));
    if (shown == own.end() || !isFinished(*shown)) shown = std::ranges::find_if(own, isFinished);
    const SoulArmsBaseInfo* kind = shown == own.end() ? nullptr : soulArmsKind(shown->first);
    if (kind) SoulArmsSkillFrame::Instance()->ShowType(SoulArmsSkillFrame::Draws, kind);
}

}  // namespace

void InstallSoulArms() {
    ItemNews::polished.listen(showFinished);
    PlayerHub::on(PlayerHub::Clear::SoulArms, [] { SoulArmsSkillFrame::Instance()->InitFirstData(); });
    PlayerHub::on(PlayerHub::Tick::SoulArms,
                  [](float seconds) { SoulArmsInfoFrame::Instance()->Update(seconds); });
    HomeNews::on(News::SoulArms, {[] { return rules().hasReady(); }});
    Screens::add("SoulArmsHallFrame", [] { return SoulArmsHallFrame::Instance(); });
    Screens::add("SoulArmsInfoFrame", [] { return SoulArmsInfoFrame::Instance(); });
    Screens::add("SoulArmsDevourFrame", [] { return SoulArmsDevourFrame::Instance(); });
    Screens::add("SoulArmsPromotionFrame", [] { return SoulArmsPromotionFrame::Instance(); });
    Screens::add("SoulArmsPromotionEffectFrame", [] { return SoulArmsPromotionEffectFrame::Instance(); });
    Screens::add("SoulArmsSkillFrame", [] { return SoulArmsSkillFrame::Instance(); });
    Shortcuts::on("SoulArmsUpgradeFrame", [](const ScreenTarget&) { return goToStep(Step::Level); });
    Shortcuts::on("SoulArmsPromotionFrame", [](const ScreenTarget&) { return goToStep(Step::Last); });
    Shortcuts::on("SoulArmsSkillFrame::ShowOwn", [](const ScreenTarget&) {
        const bool any = rules().hasFinished();
        if (any)
            SoulArmsSkillFrame::Instance()->Show();
        else
            say(TextNoneFinished);
        return any;
    });
    GrowthPage::readyWhen(Texts::FindHeirloom,
                          [] { return rules().IsSoulArmsHallBuilding() && rules().hasReady(); });
    GrowthPage::readyWhen(Texts::BetterHeirlooms,
                          [] { return rules().IsSoulArmsHallBuilding() && firstReadyFor(Step::Last); });
    CItemMgr::onCountChanged([](ItemInfo) {
        SoulArmsPromotionFrame::Instance()->ReflashItem();
        SoulArmsSkillFrame::Instance()->UpdateRefreshBtn();
    });
    installMessages();
    installQuestions();
}
