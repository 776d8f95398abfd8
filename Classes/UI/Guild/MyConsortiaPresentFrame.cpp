#include "Classes/UI/Guild/MyConsortiaPresentFrame.h"

#include "Classes/Data/GuildTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_EditBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextKeepsakesAlone = 34660,
    TextKeepsakes = 34773,
    TextPlates = 34774,
    TextCollected = 34775,
    TextPlatesHint = 34776,
    TextNoPlates = 34777,
    TextNewName = 34779,
    TextToday = 34969,
    TextTooMany = 36150,
    TextAllGiven = 36552,
    TextHint = 115004,
    TextHowMany = 992508,
    TextMost = 994316
};

constexpr int MostDigits = 9;

}  // namespace

void MyConsortiaPresentFrame::_initUI() {
    GuildPopFrame::_initUI();
    find(m_keepsakes, "CanvsChip.HeroClipEdit");
    m_keepsakes->SetNumberOnly(true);
    m_keepsakes->setInputMaxLength(MostDigits);
    const auto changed = [] {};  // does nothing, since nothing else shows the number
    m_plates.init(this, get<D_Canvas>("CanvsRename.OperateCanvs"), changed);
    onClick("TypeImg",
            [this] { showTab(m_kind == PresentRenameItems ? PresentKeepsakes : PresentRenameItems); });
    onClick("CanvsChip.TomaxBtn", [this] { m_keepsakes->SetText(std::to_string(mostKeepsakes())); });
    onClick("OKCanvs", [this] { give(); });
}

void MyConsortiaPresentFrame::_setText() {
    GuildPopFrame::_setText();
    setText("OKCanvs.Label", Texts::Ok);
    setText("CanvsChip.TipsLabel", TextHint);
    setText("CanvsChip.TomaxBtn.Label", TextMost);
    setText("CanvsRename.TipsLabel", TextPlatesHint);
    const T_ItemInfo* item = itemTables().GetItemDBInfo(NamePlate);
    setText("CanvsRename.NameLabel", uint32_t(item ? item->NameId : 0));
}

void MyConsortiaPresentFrame::_initData() {
    GuildPopFrame::_initData();
    m_keepsakes->SetText("");
    refreshButton();
    showTab(PresentKeepsakes);
}

void MyConsortiaPresentFrame::refreshButton() {
    if (layout()) enable("OKCanvs", !m_lock.isTaken());
}

void MyConsortiaPresentFrame::Refresh() {
    if (IsShow()) showTab(m_kind);
}

void MyConsortiaPresentFrame::showTab(GuildPresent kind) {
    m_kind = kind;
    const bool plates = kind == PresentRenameItems;
    show("CanvsChip", !plates);
    show("CanvsRename", plates);
    setPicture("TypeImg", plates ? "ui/res/Consortia/form_chip.png" : "ui/res/Consortia/form_rename.png");
    setText("TypeLabel", plates ? TextKeepsakesAlone : TextNewName);
    SetTitle(GetTextInfo(plates ? TextPlates : TextKeepsakes));
    setText("CanvsChip.HeroClipNumLabel", std::to_string(GetMainPlayer()->GetHeroClip()));
    setText("CanvsChip.LimitLabel", formatText(GetTextInfo(TextToday), playerGuild->donatedToday(),
                                               guildTables().guildCosts().Shard));
    setText("CanvsRename.NumLabel", formatText(GetTextInfo(TextCollected), Guild::record().renameItems));
    const int room = std::max(Guild::MostRenameItems - Guild::record().renameItems, 0);
    const int most = std::min<int>(CItemMgr::Instance()->GetItemNumByID(NamePlate), room);
    const int least = std::min(most, 1);
    m_plates.start(most, least);
}

int MyConsortiaPresentFrame::mostKeepsakes() const {
    const int left = std::max(guildTables().guildCosts().Shard - playerGuild->donatedToday(), 0);
    return std::min(left, GetMainPlayer()->GetHeroClip());
}

void MyConsortiaPresentFrame::give() { m_kind == PresentRenameItems ? givePlates() : giveKeepsakes(); }

void MyConsortiaPresentFrame::giveKeepsakes() {
    if (playerGuild->donatedToday() >= guildTables().guildCosts().Shard) return say(TextAllGiven);
    const int typed = std::atoi(m_keepsakes->GetText().c_str());
    m_keepsakes->SetText("");
    if (typed < 1) return say(TextHowMany);
    if (typed > mostKeepsakes()) return say(TextTooMany);
    PayAlertFrame::Instance()->DoPay(PayHeroChips, typed, PayGuildPresentWithChips, {typed}, caller());
}

void MyConsortiaPresentFrame::givePlates() {
    if (m_plates.count() < 1) return say(TextNoPlates);
    PayAlertFrame::Instance()->DoPay(PayItem, m_plates.count(), PayGuildPresentWithItem,
                                     {NamePlate, m_plates.count()}, caller());
}

void MyConsortiaPresentFrame::request(GuildPresent kind, int32_t amount) {
    if (RequestConsortiaPresent(kind, amount)) m_lock.take();
}
