// The menus of the chat: what the player can do with a message's sender, the full text of a message, and the
// categories of posts on the notice board.
#include <algorithm>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Town/MissingHouse.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/UI/Chat/EmojiWorldFrame.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t {
    TextSmallTalk = 34227,
    TextLookForAClub = 34228,
    TextLeaveRoom = 34712,
    TextCallForMembers = 36047,
};

bool mayInvite() { return Guild::isMember() && Guild::isManager(); }
bool hasClubHouse() { return GetMainPlayer()->GetConsoritiaBuildingLevel() > 0; }

D_Canvas* itemOf(D_Canvas* menu, int category) {
    return menu->Find<D_Canvas>("CanvasPopMenuItem" + std::to_string(category));
}

}  // namespace

void ChatFrame::initMenus() {
    const std::string frame = "Panel.CanvasFrame.";
    m_person.attach(this, frame + "PersonMenu", frame + "MenuShade", EntranceChat,
                    [this] { DoExpand(false); });
    m_person.mayLeave = [] {
        const bool isInRoom = teamRoomChat().has_value();
        if (isInRoom) say(TextLeaveRoom);  // the player would miss the start of the room's battle
        return !isInRoom;
    };
    m_categories.attach(this, frame + "CanvasMsgChoosePopMenu", frame + "MenuShade");
    m_fullText.attach(this, frame + "CanvasConsortiaTip", frame + "MenuShade");
    for (BoardCategory category : {BoardTalk, BoardSeeksGuild, BoardSeeksMembers})
        onTap(itemOf(m_categories.canvas(), category), this, [this, category] {
            m_categories.hide();
            m_composer.choose(category);
        });
}

void ChatFrame::hideMenus() {
    m_person.hide();
    m_categories.hide();
    m_fullText.hide();
    EmojiWorldFrame::Instance()->Close();
}

void ChatFrame::openPerson(D_Canvas* row, const ChatLine& line) {
    if (line.sender <= 0 || line.sender == GetMainPlayer()->GetUserId()) return hideMenus();
    std::vector<PersonChoice> choices{PersonVisit, PersonTalk, PersonBefriend, PersonBlock};
    if (line.seeksGuild && mayInvite()) choices.push_back(PersonInvite);
    m_person.open(row->Find("ImgContent"), {line.sender, line.bubble.name}, choices);
}

void ChatFrame::openFullText(D_Canvas* row, const ChatLine& line) {
    m_fullText.canvas()->SetText("LabelContent", line.fullText);
    m_fullText.showBelow(row->Find("ImgContent"));
}

void ChatFrame::join(const ChatLine& line) {
    // A player without a name is asked for one first, by `Guild::join`.
    const bool hasName = !GetMainPlayer()->GetName().empty();
    if (!Guild::isMember() && hasName && !hasClubHouse()) return say(whyNoHouse(Houses::ClubHouse));
    Guild::join({.id = line.joins, .neededPower = line.neededPower});
}

void ChatFrame::openCategories() {
    struct Entry {
        BoardCategory category;
        uint32_t name;
        bool isOffered;
    };
    const bool mayJoin = !Guild::isMember() && hasClubHouse();
    const Entry fromBottom[] = {{BoardSeeksMembers, TextCallForMembers, mayInvite()},
                                {BoardSeeksGuild, TextLookForAClub, mayJoin},
                                {BoardTalk, TextSmallTalk, true}};
    D_Canvas* menu = m_categories.canvas();
    // The entries are numbered from the top, so the lowest one has the highest number.
    auto number = int(std::ranges::count(fromBottom, true, &Entry::isOffered));
    float y = 0;
    for (const Entry& entry : fromBottom) {
        D_Canvas* item = itemOf(menu, entry.category);
        item->setVisible(entry.isOffered);
        if (!entry.isOffered) continue;
        item->SetText("Label", engine::formatText("%d.%s", number, GetTextInfo(entry.name)));
        item->setPositionY(y);
        y += item->getContentSize().height;
        --number;
    }
    menu->setContentSize({menu->getContentSize().width, y});
    m_categories.show();
}
