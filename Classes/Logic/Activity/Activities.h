// The events of the current season: their list, and what the server has sent about each game (its record).
// An event is named by its type and its mark, a number that it has among the events of this type.
#pragma once

#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "Classes/Logic/Activity/ActivityNotices.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/ActivityMessages.h"

class Activities {
public:
    // --- Current events
    const MSG_RESP_AC_INFO& info() const { return m_info; }
    void setInfo(const MSG_RESP_AC_INFO& info);  // clears `entries`, which the server sends next
    std::vector<AC_Outline_Info> entries;        // in the order in which they came
    // Returns null if the event isn't in the list. `type`: an `ActivityType`.
    const AC_Outline_Info* find(int type, int mark) const;
    void SetHitFlag(uint8_t type, uint8_t mark, uint8_t seen);  // `seen` 0: the event's tab has a red dot
    // The event that is selected on the events' page; -1: none.
    int selectedType = -1, selectedMark = -1;
    // Null if no event is selected, or if the selected event has left the list.
    const AC_Outline_Info* selected() const { return find(selectedType, selectedMark); }
    bool isSelected(uint8_t type, uint8_t mark) const {
        return selected() && selectedType == type && selectedMark == mark;
    }

    // --- Notices, by the marks of their events
    std::string document;                          // web address of the document with the notices
    bool documentIsRead = false;                   // false: `notices` still have to be read from it
    std::map<int, ActivityNotice> notices;         // their texts and pictures, from the document
    std::map<int, AC_Notice_Detail_Info> details;  // what their buttons do, from the game server
    void forgetNotices();                          // clears `notices` and `details`

    // --- The currency of the games
    int coins() const { return int(m_info.coins); }
    void setCoins(uint32_t coins) { m_info.coins = coins; }
    // True for free things, even before the balance is known.
    bool canPay(int price) const { return price <= 0 || coins() >= price; }

    // --- The games
    // Stores a game's record in place of the one before. Returns false if its mark belongs to another kind of
    // game: the server may send anything.
    template <class Record>
    bool keep(const Record& record) {
        if (kindOfActivity(record.mark) != Record::kind) return false;
        m_records.insert_or_assign({numberOf<Record>, record.mark}, Message(record));
        return true;
    }
    // Returns nothing until the record has arrived.
    template <class Record>
    std::optional<Record> get(int mark) const {
        const auto found = mark < 0 ? m_records.end() : m_records.find({numberOf<Record>, uint8_t(mark)});
        if (found == m_records.end()) return {};
        return found->second.template as<Record>();
    }
    // Lets `change` edit the stored record. Without a record, nothing happens.
    template <class Record, class Change>
    void change(int mark, Change change) {
        if (auto record = get<Record>(mark)) {
            change(*record);
            m_records.insert_or_assign({numberOf<Record>, uint8_t(mark)}, Message(*record));
        }
    }
    // Lists that all games of a kind share: the last answer replaces the one before. Empty until an answer
    // arrives.
    template <KnowsNumber List>
    void keepList(const List& list) {
        m_lists.insert_or_assign(numberOf<List>, Message(list));
    }
    template <KnowsNumber List>
    List list() const {
        const auto found = m_lists.find(numberOf<List>);
        return found == m_lists.end() ? List{} : found->second.template as<List>();
    }

    // The long text of an event. Null until its last part has arrived. `part`: a `TextPart`.
    const std::string* content(int mark) const;
    void addContent(uint8_t mark, std::span<const char> text, uint8_t part);

    // Seconds until a game ends; 0 if unknown.
    double GetAcTime(int mark) const;
    void SetAcTime(int mark, int64_t seconds) { m_times[mark] = double(seconds); }
    // Seconds until a game's next free draw, free discount or new draws.
    double untilNext(int mark) const { return GetAcTime(-mark); }
    void setNext(int mark, int64_t seconds) { SetAcTime(-mark, seconds); }
    // Counts the games' times down, but only while an event is selected: otherwise no game shows its times.
    void Update(double seconds);

    // Clears the events and their games. The coins and the lists stay.
    void ClearData();

private:
    struct Content {
        std::string text;
        bool isComplete = false;
    };
    MSG_RESP_AC_INFO m_info{.head = {}, .coins = 0, .user = -1};  // `user` -1: no such message has arrived
    std::map<std::pair<uint16_t, uint8_t>, Message> m_records;    // by message number and mark
    std::map<uint16_t, Message> m_lists;                          // by message number
    std::map<uint8_t, Content> m_contents;                        // by mark
    std::map<int, double> m_times;  // `GetAcTime` by mark, and `untilNext` by the negative mark
};

extern PerAccount<Activities> activities;
