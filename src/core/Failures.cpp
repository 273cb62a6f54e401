/*
 * Recognises a full disk, routes caught failures to the installed handler or else to the world,
 * and describes the fields of a server error.
 */
#include "core/Failures.h"

#include "engine/files/Folder.h"
#include "engine/world/World.h"

namespace Game {

bool isOutOfSpaceException(const Failure& failure) {
    auto* error = failure.as<FileError>();
    // Failures of other types give no FileError and count as false.
    return error && error->code == std::errc::no_space_on_device;
}

void reportFailure(const Failure& failure) {
    World& world = World::current();
    auto& report = world.part<FailureReports>().fatalException;
    if (report)
        report(failure);
    else
        world.report(failure, "a subscriber");
}

void ServiceException::describe(Fields<ServiceException>& f) {
    f("message", &ServiceException::message);
    f("errorCode", &ServiceException::errorCode);
    f("serviceApi", &ServiceException::serviceApi);
}

}
