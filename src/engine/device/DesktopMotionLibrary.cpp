#include <dbus/dbus.h>

#include "engine/device/DesktopDevice.h"

// Desktops tell programs how they are set through their portal.
namespace engine {

namespace {

constexpr int patience = 300;  // ms; a desktop that is busy is not waited for

// A number or a yes, inside any number of variants; none when nobody answers or knows the setting.
std::optional<int> readSetting(DBusConnection& bus, const char* group, const char* name) {
    DBusMessage* question = dbus_message_new_method_call(
        "org.freedesktop.portal.Desktop", "/org/freedesktop/portal/desktop", "org.freedesktop.portal.Settings", "Read");
    dbus_message_append_args(question, DBUS_TYPE_STRING, &group, DBUS_TYPE_STRING, &name, DBUS_TYPE_INVALID);
    DBusMessage* answer = dbus_connection_send_with_reply_and_block(&bus, question, patience, nullptr);
    dbus_message_unref(question);
    if (!answer) return {};
    std::optional<int> found;
    DBusMessageIter value, inside;
    if (dbus_message_iter_init(answer, &value)) {
        while (dbus_message_iter_get_arg_type(&value) == DBUS_TYPE_VARIANT) {
            dbus_message_iter_recurse(&value, &inside);
            value = inside;
        }
        const int type = dbus_message_iter_get_arg_type(&value);
        if (type == DBUS_TYPE_UINT32 || type == DBUS_TYPE_INT32 || type == DBUS_TYPE_BOOLEAN) {
            DBusBasicValue basic{};
            dbus_message_iter_get_basic(&value, &basic);
            found = basic.i32;
        }
    }
    dbus_message_unref(answer);
    return found;
}

bool askDesktop() {
    DBusConnection* bus = dbus_bus_get(DBUS_BUS_SESSION, nullptr);
    if (!bus) return false;
    dbus_connection_set_exit_on_disconnect(bus, false);
    const bool isReduced = readSetting(*bus, "org.freedesktop.appearance", "reduced-motion") == 1 ||
                           readSetting(*bus, "org.gnome.desktop.interface", "enable-animations") == 0;
    dbus_connection_unref(bus);
    return isReduced;
}

}

bool DesktopDevice::wantsLessMotion() const {
    static const bool isReduced = askDesktop();
    return isReduced;
}

}
