/*
 * Shows a notice by sending one D-Bus message to the desktop's notification service over the
 * session bus. Nothing waits for an answer, so a notice that the service refuses goes unnoticed
 * here; only a missing bus is logged.
 */
#include <SDL2/SDL.h>
#include <dbus/dbus.h>

#include "engine/device/Device.h"
#include "engine/log/Log.h"

// Desktops have a notification service, which every program may call.
namespace engine {

static constexpr const char *service = "org.freedesktop.Notifications", *object = "/org/freedesktop/Notifications";

static void appendNone(DBusMessageIter& arguments, const char* type) {
    DBusMessageIter list;
    dbus_message_iter_open_container(&arguments, DBUS_TYPE_ARRAY, type, &list);
    dbus_message_iter_close_container(&arguments, &list);
}

void tellOnDesktop(const std::string& words) {
    DBusConnection* bus = dbus_bus_get(DBUS_BUS_SESSION, nullptr);
    if (!bus) return logWarning("there is no desktop to tell: " + words);
    // By default libdbus ends the whole process when a connection from dbus_bus_get is lost.
    dbus_connection_set_exit_on_disconnect(bus, false);

    SDL_Window* window = SDL_GL_GetCurrentWindow();
    const char *title = window ? SDL_GetWindowTitle(window) : "Golf", *icon = "", *text = words.c_str();
    // Zero replaces no earlier notice, and a time of -1 leaves it to the service how long this one
    // stays.
    const dbus_uint32_t replaced = 0;
    const dbus_int32_t usualTime = -1;
    DBusMessage* message = dbus_message_new_method_call(service, object, service, "Notify");
    DBusMessageIter arguments;
    dbus_message_iter_init_append(message, &arguments);
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_STRING, &title);  // the program
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_UINT32, &replaced);
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_STRING, &icon);
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_STRING, &title);
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_STRING, &text);
    // Empty lists must still be sent with their element types, since the service expects all eight
    // arguments in this order.
    appendNone(arguments, "s");     // buttons
    appendNone(arguments, "{sv}");  // hints
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_INT32, &usualTime);
    dbus_message_set_no_reply(message, true);
    dbus_connection_send(bus, message, nullptr);
    // Sending only queues the message; flushing writes it out before the connection is let go.
    dbus_connection_flush(bus);
    dbus_message_unref(message);
    // The connection is shared within the process, so it is released but must not be closed.
    dbus_connection_unref(bus);
}

}
