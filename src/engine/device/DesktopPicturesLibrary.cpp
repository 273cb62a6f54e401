/*
 * Lets the player pick a picture through the desktop's portal over D-Bus, and gives a promise of
 * its path. choosePictureOnDesktop opens a connection, subscribes to the answer, sends the
 * question with openWindow and starts waitForChoice, which looks at that connection once a frame.
 * chosenFile and decoded turn the answer into a path. The routine's share of Bus keeps the
 * connection open until the choice is settled.
 */
#include <dbus/dbus.h>

#include "engine/async/Routine.h"
#include "engine/device/PlayersFiles.h"
#include "engine/world/World.h"

// Desktops let the player choose files through their portal, which also knows whether that is allowed. It answers
// later, with a signal on an object whose name both sides know.
namespace engine {

namespace {

struct Bus {
    // Private, so that the messages which waitForChoice pops belong to nobody else in the program.
    // By default libdbus ends the process when a bus connection drops; with that off, the routine
    // can reject the choice instead.
    Bus() : connection(dbus_bus_get_private(DBUS_BUS_SESSION, nullptr)) {
        if (connection) dbus_connection_set_exit_on_disconnect(connection, false);
    }
    // This rules out copies too, which would close the same connection twice.
    Bus& operator=(Bus&&) = delete;
    ~Bus() {
        if (!connection) return;
        // libdbus wants a private connection closed before its last reference goes.
        dbus_connection_close(connection);
        dbus_connection_unref(connection);
    }
    DBusConnection* connection;
};

// {name: variant}
template <class F>
void addOption(DBusMessageIter& options, const char* name, const char* type, F addValue) {
    // Containers nest, so the inner one is closed first. addValue has to append exactly one value
    // whose signature is type, or the message is malformed.
    DBusMessageIter entry, variant;
    dbus_message_iter_open_container(&options, DBUS_TYPE_DICT_ENTRY, nullptr, &entry);
    dbus_message_iter_append_basic(&entry, DBUS_TYPE_STRING, &name);
    dbus_message_iter_open_container(&entry, DBUS_TYPE_VARIANT, type, &variant);
    addValue(variant);
    dbus_message_iter_close_container(&entry, &variant);
    dbus_message_iter_close_container(&options, &entry);
}

// [("*.jpg, *.png", [(1, "image/jpeg"), (1, "image/png")])]
void addKinds(DBusMessageIter& variant) {
    const char* name = "*.jpg, *.png, *.heic, *.webp";
    DBusMessageIter filters, filter, kinds, kind;
    dbus_message_iter_open_container(&variant, DBUS_TYPE_ARRAY, "(sa(us))", &filters);
    dbus_message_iter_open_container(&filters, DBUS_TYPE_STRUCT, nullptr, &filter);
    dbus_message_iter_append_basic(&filter, DBUS_TYPE_STRING, &name);
    dbus_message_iter_open_container(&filter, DBUS_TYPE_ARRAY, "(us)", &kinds);
    for (const char* type : {"image/jpeg", "image/png", "image/heif", "image/heic", "image/webp"}) {
        const dbus_uint32_t byType = 1;
        dbus_message_iter_open_container(&kinds, DBUS_TYPE_STRUCT, nullptr, &kind);
        dbus_message_iter_append_basic(&kind, DBUS_TYPE_UINT32, &byType);
        dbus_message_iter_append_basic(&kind, DBUS_TYPE_STRING, &type);
        dbus_message_iter_close_container(&kinds, &kind);
    }
    dbus_message_iter_close_container(&filter, &kinds);
    dbus_message_iter_close_container(&filters, &filter);
    dbus_message_iter_close_container(&variant, &filters);
}

void openWindow(DBusConnection* bus, const std::string& title) {
    DBusMessage* question =
        dbus_message_new_method_call("org.freedesktop.portal.Desktop", "/org/freedesktop/portal/desktop",
                                     "org.freedesktop.portal.FileChooser", "OpenFile");
    const char *parent = "", *words = title.c_str();
    DBusMessageIter arguments, options;
    dbus_message_iter_init_append(question, &arguments);
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_STRING, &parent);
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_STRING, &words);
    dbus_message_iter_open_container(&arguments, DBUS_TYPE_ARRAY, "{sv}", &options);
    addOption(options, "filters", "a(sa(us))", addKinds);
    dbus_message_iter_close_container(&arguments, &options);
    // Nobody waits for a reply here: a failed call comes back as an error message, which
    // waitForChoice pops. libdbus holds its own reference while the message is queued, so ours can
    // go below.
    dbus_connection_send(bus, question, nullptr);
    dbus_connection_flush(bus);
    dbus_message_unref(question);
}

std::string decoded(std::string_view address) {
    constexpr std::string_view scheme = "file://";
    if (!address.starts_with(scheme)) return "";
    std::string path;
    for (std::size_t i = scheme.size(); i < address.size(); ++i) {
        if (address[i] != '%' || i + 2 >= address.size()) {
            path += address[i];
            continue;
        }
        path += char(std::strtol(std::string(address.substr(i + 1, 2)).c_str(), nullptr, 16));
        i += 2;
    }
    return path;
}

// From (0, {"uris": <["file:///home/..."]>}); empty when the player gave up.
std::string chosenFile(DBusMessage* answer) {
    // Starts as a refusal, so an answer that doesn't begin with a number counts as giving up.
    dbus_uint32_t response = 1;
    DBusMessageIter value, results, entry, variant, addresses;
    dbus_message_iter_init(answer, &value);
    if (dbus_message_iter_get_arg_type(&value) == DBUS_TYPE_UINT32) dbus_message_iter_get_basic(&value, &response);
    if (response != 0 || !dbus_message_iter_next(&value)) return "";
    for (dbus_message_iter_recurse(&value, &results); dbus_message_iter_get_arg_type(&results) == DBUS_TYPE_DICT_ENTRY;
         dbus_message_iter_next(&results)) {
        const char* text = nullptr;
        dbus_message_iter_recurse(&results, &entry);
        dbus_message_iter_get_basic(&entry, &text);
        if (std::string_view(text) != "uris") continue;
        dbus_message_iter_next(&entry);
        // Down through the variant into its array. An empty array has no string at its start and
        // gives an empty path; of several addresses the first is taken.
        dbus_message_iter_recurse(&entry, &variant);
        dbus_message_iter_recurse(&variant, &addresses);
        if (dbus_message_iter_get_arg_type(&addresses) != DBUS_TYPE_STRING) return "";
        dbus_message_iter_get_basic(&addresses, &text);
        return decoded(text);
    }
    return "";
}

// Lives in the world, and looks for the answer once a frame: players may take their time.
struct WaitingForChoice {
    explicit WaitingForChoice(World& world) : routines(world) {}
    RoutineList routines;
};

// Takes its arguments by value: the caller returns long before the routine ends, and references
// would dangle.
Routine waitForChoice(std::shared_ptr<Bus> bus, PictureGallery::Choice choice) {
    while (choice.isPending()) {
        co_await nextFrame();
        // A timeout of 0 reads and writes what is ready without holding up the frame; false means
        // disconnected.
        if (!dbus_connection_read_write(bus->connection, 0))
            choice.rejectIfPending(std::runtime_error("the desktop has gone"));
        // Empties the queue each frame. Messages of other kinds, such as the plain reply to the
        // call, are dropped, and once the choice is settled later ones no longer change it.
        while (DBusMessage* message = dbus_connection_pop_message(bus->connection)) {
            if (dbus_message_get_type(message) == DBUS_MESSAGE_TYPE_ERROR)
                choice.rejectIfPending(std::runtime_error("no window for files on this desktop"));
            else if (dbus_message_is_signal(message, "org.freedesktop.portal.Request", "Response"))
                choice.resolveIfPending(std::filesystem::path(chosenFile(message)));
            dbus_message_unref(message);
        }
    }
}

}

PictureGallery::Choice choosePictureOnDesktop(World& world, const std::string& title) {
    auto bus = std::make_shared<Bus>();
    if (!bus->connection) return PictureGallery::Choice::rejected(std::runtime_error("no desktop"));
    // Subscribes before asking, or a quick answer could be missed. Without an error argument this
    // doesn't block; the rule leaves ahead of the question when openWindow flushes.
    dbus_bus_add_match(bus->connection, "type='signal',interface='org.freedesktop.portal.Request'", nullptr);
    openWindow(bus->connection, title);
    PictureGallery::Choice choice;
    world.part<WaitingForChoice>().routines.start(waitForChoice(bus, choice));
    return choice;
}

}
