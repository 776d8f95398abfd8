#include "Classes/UI/GuildBattle/ConsortiaBattleMemberFrame.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/GuildBattle/GuildBattle.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/GuildBattle/ConsortiaBattleFrame.h"
#include "Classes/UI/Heroes/ReviveHeroFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

GuildBattle& model() { return *playerGuildBattle; }

}  // namespace

void ConsortiaBattleMemberFrame::Show(uint32_t guildId) {
    if (!model().IsConsortiaBattleValid()) return;
    m_guildId = guildId;
    Show();
}

void ConsortiaBattleMemberFrame::ShowFrame() {
    if (!model().IsConsortiaBattleValid()) return ConsortiaBattleFrame::Instance()->ShowFrame();
    FormBase::ShowFrame();
    if (IsShow()) refresh();
}

void ConsortiaBattleMemberFrame::_initUI() {
    FormBase::_initUI();
    m_banner.attach(get<D_Image>("CanvasTop.ImgFlag"));
    m_pager.attach(this, get<D_Canvas>("PageCanvs"), [this](int page) { showPage(page); });
    for (int i = 0; i < RowsPerPage; ++i)
        onClick(formatText("CanvasItem%d", i + 1), [this, i] { choose(m_pager.page() * RowsPerPage + i); });
    onClick("BtnChallenge", [this] { attack(); });
    onClick("ImgAdd", [this] {
        FunctionHelp::useAtOnce(ClubTicket, this);
        model().RecoverConsortiaBattleTime();
        refresh();
    });
    onClick("BackImg", [this] { back(); });
}

void ConsortiaBattleMemberFrame::_setText() {
    FormBase::_setText();
    setText("BtnChallenge.Label", Texts::Fight);
}

void ConsortiaBattleMemberFrame::_initData() {
    FormBase::_initData();
    m_members.clear();
    m_coming.clear();
    m_pager.forget();
    const ConsortiaBattleOpponentConsortia* guild = model().opponent(m_guildId);
    SetTitle(guild ? text(guild->name) : "");
    m_banner.show(guild ? guild->banner : 0);
    choose(Nobody);
}

void ConsortiaBattleMemberFrame::_doClose() {
    m_banner.stop();
    FormBase::_doClose();
}

// Collects the members, who arrive in several messages, and then shows them, the strongest first.
void ConsortiaBattleMemberFrame::RespMsg(const MSG_RESP_CONSORTIA_BATTLE_MEMBER& m) {
    if (!layout() || m.result) return;
    const auto part = Message::entries(m.members, m.count);
    m_coming.insert(m_coming.end(), part.begin(), part.end());
    if (!m.last) return;
    m_members = std::exchange(m_coming, {});
    std::ranges::stable_sort(m_members, std::greater{}, &ConsortiaBattleMember::battlePower);
    showPage(0);
}

void ConsortiaBattleMemberFrame::showPage(int page) {
    m_pager.answered(page, std::min(Pager::pagesFor(int(m_members.size()), RowsPerPage), MostPages));
    choose(Nobody);
}

void ConsortiaBattleMemberFrame::choose(int member) {
    if (member != Nobody && member == m_chosen) return attack();
    m_chosen = member;
    refresh();
}

void ConsortiaBattleMemberFrame::refresh() {
    const auto isBeaten = [this](int member) { return model().isBeaten(m_members[size_t(member)].userId); };
    if (m_chosen != Nobody && isBeaten(m_chosen)) m_chosen = Nobody;
    show("PageCanvs", int(m_members.size()) > RowsPerPage);
    show("LabelLoading", m_members.empty());
    for (int i = 0; i < RowsPerPage; ++i) {
        const int member = m_pager.page() * RowsPerPage + i;
        const std::string item = formatText("CanvasItem%d", i + 1);
        const bool isUsed = member < int(m_members.size());
        show(item, isUsed);
        if (!isUsed) continue;
        const ConsortiaBattleMember& enemy = m_members[size_t(member)];
        setText(item + ".LabelName", text(enemy.name));
        setText(item + ".LabelPower", std::to_string(enemy.battlePower));
        show(item + ".ImgSelect", member == m_chosen);
        get(item)->SetFinal(member == m_chosen);
        enable(item, !isBeaten(member));
    }
    setText("LabelTimes", formatText("%d/%d", model().attacksLeft(), GuildBattle::attacksMax()));
    // A tap on the grey button still tells why the player can't attack.
    const bool refused = model().refusal();
    enable("BtnChallenge", refused || m_chosen != Nobody);
    if (refused) get("BtnChallenge")->SetGray(true);
    UpdateAddTimeBtn();
}

void ConsortiaBattleMemberFrame::UpdateAddTimeBtn() {
    if (IsShow()) show("ImgAdd", model().mayBuyAttacks());
}

void ConsortiaBattleMemberFrame::attack() {
    if (const uint32_t why = model().refusal()) return say(why);
    if (m_chosen == Nobody) return;
    const int64_t enemy = m_members[size_t(m_chosen)].userId;
    ReviveHeroFrame::Instance()->CheckRevive(this, [enemy](bool revives) {
        if (!revives && !GetMainPlayer()->CheckBattle()) return say(Texts::NoFighters);
        model().AttackConsortiaBattle(enemy, revives);
    });
}

void ConsortiaBattleMemberFrame::back() {
    Close(false);
    ConsortiaBattleFrame::Instance()->ShowFrame();
}
